import { type IdentityTint, identityTint } from '#design/avatar/identity.ts'
import { colorTokens, identityColorTokens } from '#design/tokens/tokens.stylex.ts'

/** The colours of each hue: for a filled shape, behind text, and for text. */
export const identityHues = {
  orange: hue('Orange'),
  amber: hue('Amber'),
  green: hue('Green'),
  teal: hue('Teal'),
  cyan: hue('Cyan'),
  blue: hue('Blue'),
  indigo: hue('Indigo'),
  violet: hue('Violet'),
  pink: hue('Pink'),
} as const satisfies Record<IdentityTint, unknown>

/** The colour behind the initials of whoever has this id. */
export const tintOf = (id: string): string => identityHues[identityTint(id)].tint

function hue<Name extends Capitalize<IdentityTint>>(name: Name) {
  return {
    solid: colorTokens[`backgroundIdentity${name}`],
    tint: identityColorTokens[`colorBackground${name}Tint`],
    text: identityColorTokens[`colorText${name}`],
  }
}
