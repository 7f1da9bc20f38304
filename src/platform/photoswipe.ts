import './photoswipe.css'

export { default } from 'photoswipe'
