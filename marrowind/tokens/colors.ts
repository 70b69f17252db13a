import { black, faded, mixed, oklch, themed, type Tokens } from './css-values.ts'
import { amber, blue, green, neutral, pink, red, teal } from './primitives.ts'

/** The nine colours by which people tell places and members apart. */
export const IDENTITY_HUES = ['orange', 'amber', 'green', 'teal', 'cyan', 'blue', 'indigo', 'violet', 'pink'] as const

const hairline = themed(faded(neutral(950), 7), faded(neutral(50), 10))
/** Of the data's own colour, which the element sets. */
const dataTint = (percent: number) => faded('var(--mw-tint-color)', percent)
const subtle = (light: string, dark: string) => themed(mixed(light, 14, neutral(50)), mixed(dark, 14, neutral(900)))

export const colors = {
  text: {
    default: themed(neutral(950), neutral(100)),
    muted: themed(neutral(600), neutral(300)),
    secondary: themed(neutral(700), neutral(200)),
    'on-accent': neutral(50),
    'on-success': neutral(950),
    'on-warning': neutral(950),
    'on-information': neutral(950),
    'on-destructive': neutral(950),
    information: themed(blue(600), blue(300)),
    success: themed(green(600), green(300)),
    presence: themed(green(600), green(300)),
    warning: themed(amber(600), amber(300)),
    destructive: themed(oklch(0.49, 0.193, 27), oklch(0.7, 0.185, 27)),
    accent: themed(oklch(0.48, 0.2, 258), blue(300)),
    'code-keyword': themed(pink(600), pink(300)),
    'code-string': themed(green(600), green(300)),
    'code-number': themed(amber(600), amber(300)),
    'code-function': themed(blue(600), blue(300)),
    'code-comment': themed(neutral(600), oklch(0.67, 0.011, 258)),
    'on-inverse': themed(neutral(50), neutral(950)),
    'destructive-on-scrim': themed(red(600), red(300)),
    'on-tooltip': neutral(50),
  },
  background: {
    muted: themed(neutral(100), neutral(800)),
    accent: blue(500),
    success: themed(green(400), green(300)),
    presence: themed(green(500), green(400)),
    warning: themed(amber(400), amber(300)),
    destructive: themed(red(400), red(300)),
    page: themed(neutral(50), neutral(900)),
    content: themed(neutral(0), neutral(900)),
    canvas: themed(neutral(100), neutral(950)),
    raised: themed(neutral(0), neutral(850)),
    scrim: themed(black(0.24), black(0.44)),
    information: themed(blue(400), blue(300)),
    'thumb-unchecked': themed(neutral(0), neutral(200)),
    'thumb-checked': themed(neutral(0), neutral(950)),
    sidebar: themed(neutral(100), neutral(950)),
    identity: {
      orange: themed(oklch(0.68, 0.16, 50), oklch(0.76, 0.14, 50)),
      amber: themed(oklch(0.68, 0.14, 80), oklch(0.82, 0.14, 80)),
      green: themed(oklch(0.64, 0.15, 149), oklch(0.76, 0.15, 149)),
      teal: themed(oklch(0.64, 0.11, 185), oklch(0.76, 0.12, 185)),
      cyan: themed(oklch(0.64, 0.11, 220), oklch(0.78, 0.115, 220)),
      blue: themed(oklch(0.6, 0.17, 255), oklch(0.72, 0.14, 255)),
      indigo: themed(oklch(0.56, 0.18, 277), oklch(0.7, 0.14, 277)),
      violet: themed(oklch(0.58, 0.19, 302), oklch(0.72, 0.15, 302)),
      pink: themed(oklch(0.64, 0.19, 350), oklch(0.75, 0.15, 350)),
    } satisfies Record<(typeof IDENTITY_HUES)[number], string>,
    added: themed(faded(green(400), 16), faded(green(300), 16)),
    removed: themed(faded(red(400), 16), faded(red(300), 16)),
    'destructive-subtle': subtle(red(400), red(300)),
    'success-subtle': subtle(green(400), green(300)),
    'warning-subtle': subtle(amber(400), amber(300)),
    'information-subtle': subtle(blue(400), blue(300)),
    inverse: themed(neutral(900), neutral(100)),
    concealed: {
      rest: themed(neutral(300), neutral(700)),
      hover: themed(neutral(200), neutral(600)),
    },
    strong: {
      rest: themed(neutral(700), neutral(200)),
      hover: themed(neutral(800), neutral(100)),
    },
    track: {
      rest: themed(neutral(200), neutral(700)),
      hover: themed(neutral(300), neutral(600)),
    },
    'accent-subtle': subtle(blue(500), blue(300)),
    'neutral-tint': {
      rest: themed(faded(neutral(950), 8), faded(neutral(50), 10)),
      faint: themed(faded(neutral(950), 4), faded(neutral(50), 5)),
      hover: themed(faded(neutral(950), 12), faded(neutral(50), 15)),
    },
    'accent-tint': {
      rest: themed(faded(blue(500), 12), faded(blue(300), 16)),
      hover: themed(faded(blue(500), 18), faded(blue(300), 24)),
    },
    'destructive-tint': {
      rest: themed(faded(red(400), 12), faded(red(300), 14)),
      hover: themed(faded(red(400), 20), faded(red(300), 22)),
    },
    'presence-tint': themed(faded(green(500), 14), faded(green(400), 18)),
    tooltip: neutral(800),
    panel: themed(faded(neutral(950), 3), faded(neutral(50), 4)),
    'accent-vivid': themed(oklch(0.6, 0.21, 258), oklch(0.7, 0.155, 258)),
    'presence-vivid': themed(oklch(0.63, 0.18, 149), oklch(0.78, 0.19, 149)),
    'tint-data': { faint: dataTint(9), rest: dataTint(16), strong: dataTint(28) },
    tint: {
      amber: themed(faded(amber(400), 12), faded(amber(300), 10)),
      teal: themed(faded(teal(400), 12), faded(teal(300), 10)),
      blue: themed(faded(blue(400), 12), faded(blue(300), 10)),
      pink: themed(faded(pink(400), 10), faded(pink(300), 10)),
    },
  },
  border: {
    default: hairline,
    strong: themed(faded(neutral(950), 16), faded(neutral(50), 22)),
    accent: blue(500),
    destructive: themed(red(400), red(300)),
    selected: themed(blue(500), blue(300)),
    input: hairline,
  },
  'shadow-soft': themed(black(0.08), black(0.4)),
  'outline-focus': themed(neutral(500), neutral(400)),
  data: {
    series1: themed(blue(500), blue(400)),
    series2: pink(400),
    series3: themed(teal(500), teal(300)),
    series4: themed(amber(400), amber(300)),
    series5: themed(green(500), green(400)),
  },
} satisfies Tokens
