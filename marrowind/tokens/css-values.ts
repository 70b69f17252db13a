/** A token's value, or the tokens under a part of its name. */
export type Tokens = { readonly [part: string]: string | number | Tokens }

export const ref = (token: string) => `var(--mw-${token})`

/** One value for the light theme, one for the dark. */
export const themed = (light: string, dark: string) => `light-dark(${light}, ${dark})`

/** The colour with this percentage of its strength. */
export const faded = (color: string, percent: number) => `color-mix(in oklab, ${color} ${percent}%, transparent)`

/** This percentage of a colour on top of another. */
export const mixed = (color: string, percent: number, ground: string) =>
  `color-mix(in srgb, ${color} ${percent}%, ${ground})`

export const oklch = (lightness: number, chroma: number, hue: number, alpha = 1) =>
  `oklch(${lightness} ${chroma} ${hue} / ${alpha})`

export const black = (alpha: number) => oklch(0, 0, 0, alpha)
export const white = (alpha: number) => oklch(1, 0, 0, alpha)
