import type { Plugin } from 'postcss'

const UNIT = /(-?(?:\d+\.?\d*|\.\d+))rpx\b/g

/** Lets stylesheets write sizes in design units: 750rpx are the width of the screen. */
export function designUnits(): Plugin {
  return {
    postcssPlugin: 'design-units',
    Declaration(declaration) {
      if (declaration.value.includes('rpx')) declaration.value = declaration.value.replace(UNIT, 'calc($1 * var(--rpx))')
    },
  }
}
