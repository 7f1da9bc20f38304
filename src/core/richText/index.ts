export { fixRichTextImages } from './fixImages'
export { default as RichText } from './RichText.vue'
