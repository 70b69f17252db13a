/** Red, green and blue as sRGB encodes them, and the alpha; each from 0 to 1. */
export type Color = { readonly channels: readonly number[]; readonly alpha: number }

export const TRANSPARENT: Color = { channels: [0, 0, 0], alpha: 0 }

/** Reads `L C H / A`, the lightness from 0 to 1 and the hue in degrees. */
export function fromOklch(args: string): Color {
  const [color = '', alpha = '1'] = args.split('/')
  const [lightness = 0, chroma = 0, hue = 0] = color.trim().split(/\s+/).map(Number)
  const angle = (hue * Math.PI) / 180
  const a = chroma * Math.cos(angle)
  const b = chroma * Math.sin(angle)

  const l = (lightness + 0.3963377774 * a + 0.2158037573 * b) ** 3
  const m = (lightness - 0.1055613458 * a - 0.0638541728 * b) ** 3
  const s = (lightness - 0.0894841775 * a - 1.291485548 * b) ** 3
  const linear = [
    4.0767416621 * l - 3.3077115913 * m + 0.2309699292 * s,
    -1.2684380046 * l + 2.6097574011 * m - 0.3413193965 * s,
    -0.0041960863 * l - 0.7034186147 * m + 1.707614701 * s,
  ]
  return { channels: linear.map(encode), alpha: Number(alpha) }
}

/** Mixes what two colours show, so a transparent one adds no colour of its own. */
export function mixColors(first: Color, second: Color, weights: readonly [number, number]): Color {
  const total = weights[0] + weights[1]
  const [ofFirst, ofSecond] = [(first.alpha * weights[0]) / total, (second.alpha * weights[1]) / total]
  const alpha = ofFirst + ofSecond
  const channels = first.channels.map((channel, index) =>
    alpha === 0 ? 0 : (channel * ofFirst + (second.channels[index] ?? 0) * ofSecond) / alpha,
  )
  return { channels, alpha: alpha * Math.min(total, 1) }
}

/** `#rrggbb` of the colour on a ground of one grey: 1 is white, 0 is black. */
export function hexOver(ground: number, { channels, alpha }: Color): string {
  const bytes = channels.map(channel => Math.round((channel * alpha + ground * (1 - alpha)) * 255))
  return `#${bytes.map(byte => byte.toString(16).padStart(2, '0')).join('')}`
}

function encode(linear: number): number {
  const light = Math.min(1, Math.max(0, linear))
  return light <= 0.0031308 ? 12.92 * light : 1.055 * light ** (1 / 2.4) - 0.055
}
