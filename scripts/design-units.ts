import type { Declaration, Helpers, Plugin, Rule } from 'postcss'

const UNIT = /(-?(?:\d+\.?\d*|\.\d+))rpx\b/g
const CONTAINER_UNIT = /(\d+\.?\d*|\.\d+)cq([wh])\b/g
/** What a container usually has of the window. */
const SHARE = { w: .9, h: .6 }

/** Older iPhones know no containers: there the window has to do. */
const byWindow = (value: string) => value.replace(CONTAINER_UNIT, (_, size, side: 'w' | 'h') => `${+(size * SHARE[side]).toFixed(2)}v${side}`)

/** For browsers that lack a feature, where another value right before the declaration wouldn't reach them. */
function putWithout(feature: string, value: string, declaration: Declaration, { AtRule }: Helpers): void {
  const rule = declaration.parent as Rule
  const fallback = new AtRule({ name: 'supports', params: `not (${feature})` })
  fallback.append(rule.clone({ nodes: [declaration.clone({ value })] }))
  rule.after(fallback)
}

/**
 * Lets stylesheets write sizes in design units: 750rpx are the width of the screen. Sizes in units of a container get a fallback,
 * unless the same property stands before them: a container that is much smaller than the window needs one of its own. So does
 * `overflow: clip`.
 */
export function designUnits(): Plugin {
  return {
    postcssPlugin: 'design-units',
    Declaration(declaration, helpers) {
      // The minifier takes a value before it for overruled, and drops it.
      if (declaration.prop === 'overflow' && declaration.value.includes('clip')) return putWithout('overflow: clip', 'hidden', declaration, helpers)
      const value = declaration.value.replace(UNIT, 'calc($1 * var(--rpx))')
      const hasDesignUnits = value !== declaration.value
      declaration.value = value
      if (byWindow(value) === value) return
      const before = declaration.prev()
      const isGiven = before?.type === 'decl' && before.prop === declaration.prop
      const fallback = isGiven ? before.value : byWindow(value)
      if (!isGiven) declaration.cloneBefore({ value: fallback })
      // What has a variable in it is only understood, or not, when it's too late for the value before it.
      if (hasDesignUnits) putWithout('width: 1cqw', fallback, declaration, helpers)
    },
  }
}
