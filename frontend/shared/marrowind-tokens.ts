import { tokenSheet } from '../../marrowind/tokens/token-sheet.ts'
import { fromOklch, hexOver, mixColors, TRANSPARENT, type Color } from './srgb-color.ts'

export type Theme = 'light' | 'dark'

/** Reads design tokens where no page can. Of a token that is declared more than once, the last value counts. */
export function createTokenReader(css: string) {
  const declarations = css.split('\n').flatMap(line => {
    const [, name, value] = /^\s*(--mw-[\w-]+):\s*([^;]+);\s*$/.exec(line) ?? []
    return name && value ? [[name, value] as const] : []
  })
  const tokens = new Map(declarations)

  function valueOf(name: string): string {
    const value = tokens.get(name)
    if (value === undefined) throw new Error(`Marrowind has no token ${name}`)
    return value
  }

  function colorOf(text: string, theme: Theme): Color {
    const value = text.trim()
    if (value === 'transparent') return TRANSPARENT
    if (value.startsWith('var(')) return colorOf(valueOf(inside(value, 'var')), theme)
    if (value.startsWith('oklch(')) return fromOklch(inside(value, 'oklch'))
    if (value.startsWith('light-dark(')) {
      const [light = '', dark = ''] = topLevel(inside(value, 'light-dark'))
      return colorOf(theme === 'light' ? light : dark, theme)
    }
    if (value.startsWith('color-mix(')) {
      // The space in which to mix comes first. Mixing encoded values is near enough to every space that tokens name.
      const [, first = NOTHING, second = NOTHING] = topLevel(inside(value, 'color-mix')).map(weighted)
      const share = first.share ?? (second.share === undefined ? 0.5 : 1 - second.share)
      const weights = [share, second.share ?? 1 - share] as const
      return mixColors(colorOf(first.color, theme), colorOf(second.color, theme), weights)
    }
    throw new Error(`Can't read the Marrowind colour ${value}`)
  }

  return {
    /** A style sheet with these tokens and all that they refer to. */
    tokenCss: (names: readonly string[]): string => {
      const used = new Map<string, string>()
      const use = (name: string) => {
        if (used.has(name)) return
        const value = valueOf(name)
        used.set(name, value)
        for (const [, other = ''] of value.matchAll(/var\((--mw-[\w-]+)/g)) use(other)
      }
      names.forEach(use)
      return `:root{color-scheme:light dark;${[...used].map(([name, value]) => `${name}:${value}`).join(';')}}`
    },

    /** The token's colour as `#rrggbb`, on white in the light theme and on black in the dark. */
    tokenHex: (name: string, theme: Theme = 'light'): string =>
      hexOver(theme === 'light' ? 1 : 0, colorOf(`var(${name})`, theme)),

    /** A length in rem, as pixels. */
    tokenPx: (name: string): string => {
      const [, rem] = /^([\d.]+)rem$/.exec(valueOf(name)) ?? []
      if (!rem) throw new Error(`Can't read the Marrowind length ${valueOf(name)}`)
      return `${Number(rem) * 16}px`
    },
  }
}

type Weighted = { readonly color: string; readonly share?: number }
const NOTHING: Weighted = { color: 'transparent', share: 0.5 }

/** `blue 7%` in its two parts. */
function weighted(text: string): Weighted {
  const [, color, percent] = /^(.*)\s([\d.]+)%$/.exec(text) ?? []
  return color ? { color, share: Number(percent) / 100 } : { color: text }
}

/** The arguments between the commas that stand in no inner parentheses. */
function topLevel(args: string): string[] {
  const parts = ['']
  let depth = 0
  for (const character of args) {
    if (character === '(') depth++
    if (character === ')') depth--
    if (character === ',' && depth === 0) parts.push('')
    else parts[parts.length - 1] += character
  }
  return parts.map(part => part.trim())
}

const inside = (value: string, name: string) => value.slice(name.length + 1, value.lastIndexOf(')'))

/** What a page that the main process serves itself is drawn with. */
export const PAGE_TOKENS: readonly string[] = [
  ...named('semantic-color-background', 'content raised page'),
  ...named('semantic-color-text', 'default muted destructive'),
  ...named('semantic-color', 'border-default border-input outline-focus'),
  ...named('component-button-color', 'background-primary-rest background-primary-hover text-on-primary'),
  ...named('semantic-radius-corner', 'small medium large panel'),
  ...named('semantic-spacing-size', '0_5 1 1_5 2 3 4 6 8'),
  ...named('semantic-font-family', 'body monospace'),
  ...named('semantic-font-size', '12 13 14 15 16 21 29'),
  ...named('semantic-font-line-height', 'relaxed reading display proportional'),
  ...named('semantic-font-weight', 'medium semibold'),
  ...named('semantic', 'font-letter-spacing-tight size-width-content-narrow'),
  ...named('semantic-motion', 'duration-standard easing-standard'),
]

function named(group: string, endings: string): string[] {
  return endings.split(' ').map(ending => `--mw-${group}-${ending}`)
}

const marrowind = createTokenReader(tokenSheet())
export const { tokenHex } = marrowind
export const pageTokenCss: string = marrowind.tokenCss(PAGE_TOKENS)
