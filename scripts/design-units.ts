import type { Declaration, Helpers, Plugin, Rule } from 'postcss'

const UNIT = /(-?(?:\d+\.?\d*|\.\d+))rpx\b/g
const CONTAINER_UNIT = /(\d+\.?\d*|\.\d+)cq([wh])\b/g
/** What a container usually has of the window. */
const SHARE = { w: .9, h: .6 }

/** Older iPhones know no containers: there the window has to do. */
const byWindow = (value: string) => value.replace(CONTAINER_UNIT, (_, size, side: 'w' | 'h') => `${+(size * SHARE[side]).toFixed(2)}v${side}`)

/**
 * Older iPhones don't know `overflow: clip`. A plain `overflow: hidden` before it wouldn't reach them: the minifier takes it for
 * overruled and drops it.
 */
function hideWhereNothingClips(declaration: Declaration, { AtRule }: Helpers): void {
  const rule = declaration.parent as Rule
  const fallback = new AtRule({ name: 'supports', params: 'not (overflow: clip)' })
  fallback.append(rule.clone({ nodes: [declaration.clone({ value: 'hidden' })] }))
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
      if (declaration.prop === 'overflow' && declaration.value.includes('clip')) return hideWhereNothingClips(declaration, helpers)
      if (declaration.value.includes('rpx')) declaration.value = declaration.value.replace(UNIT, 'calc($1 * var(--rpx))')
      const before = declaration.prev()
      if (before?.type === 'decl' && before.prop === declaration.prop) return
      const fallback = byWindow(declaration.value)
      if (fallback !== declaration.value) declaration.cloneBefore({ value: fallback })
    },
  }
}
