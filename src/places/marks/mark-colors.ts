import { colorTokens } from '#design/tokens/tokens.stylex.ts'
import { identityHues } from '#src/people/looks/identity-hues.ts'
import { type MarkColor, markColors } from './place-mark.ts'

/** What draws a mark's icon and its swatch. */
const colors: Readonly<Record<MarkColor, { readonly text: string; readonly solid: string }>> = {
  gray: { text: colorTokens.textMuted, solid: colorTokens.textMuted },
  red: { text: colorTokens.textDestructive, solid: colorTokens.backgroundDestructive },
  orange: identityHues.orange,
  amber: identityHues.amber,
  green: identityHues.green,
  teal: identityHues.teal,
  blue: identityHues.blue,
  violet: identityHues.violet,
  pink: identityHues.pink,
}

/** The colour of a marked icon. Names that aren't a mark's colour give none. */
export function markColorText(color: string | undefined): string | undefined {
  const known = markColors.find(name => name === color)
  return known && colors[known].text
}

export const markSwatch = (color: MarkColor): string => colors[color].solid

export const markColorLabel = (color: MarkColor): string => color.charAt(0).toUpperCase() + color.slice(1)
