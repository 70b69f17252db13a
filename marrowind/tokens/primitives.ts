import { oklch, ref, type Tokens } from './css-values.ts'

const LIGHTNESS = {
  0: 0.99,
  50: 0.97,
  100: 0.93,
  200: 0.86,
  300: 0.76,
  400: 0.64,
  500: 0.52,
  600: 0.44,
  700: 0.36,
  800: 0.28,
  850: 0.23,
  900: 0.18,
  950: 0.12,
} as const
type Step = keyof typeof LIGHTNESS

const NEUTRAL_STEPS = [0, 50, 100, 200, 300, 400, 500, 600, 700, 800, 850, 900, 950] as const
const STEPS = [50, 100, 200, 300, 400, 500, 600, 700, 800, 900, 950] as const

export const neutral = shade<(typeof NEUTRAL_STEPS)[number]>('neutral')
export const red = shade('red')
export const green = shade('green')
export const amber = shade('amber')
export const blue = shade('blue')
export const teal = shade('teal')
export const pink = shade('pink')

export const primitives = {
  'color-palette': {
    neutral: family(
      NEUTRAL_STEPS,
      258,
      [0.002, 0.004, 0.005, 0.007, 0.009, 0.011, 0.012, 0.012, 0.012, 0.011, 0.01, 0.01, 0.008],
    ),
    red: family(STEPS, 27, [0.0228, 0.0418, 0.076, 0.1178, 0.1615, 0.19, 0.19, 0.171, 0.1425, 0.1045, 0.076]),
    green: family(STEPS, 149, [0.018, 0.033, 0.06, 0.093, 0.1275, 0.15, 0.15, 0.135, 0.1125, 0.0825, 0.06]),
    amber: family(STEPS, 75, [0.0168, 0.0308, 0.056, 0.0868, 0.119, 0.14, 0.14, 0.126, 0.105, 0.077, 0.056]),
    blue: family(STEPS, 258, [0.02, 0.04, 0.075, 0.12, 0.175, 0.21, 0.2, 0.17, 0.13, 0.09, 0.065]),
    teal: family(STEPS, 195, [0.0144, 0.0264, 0.048, 0.0744, 0.102, 0.12, 0.12, 0.108, 0.09, 0.066, 0.048]),
    pink: family(STEPS, 356, [0.015, 0.038, 0.082, 0.156, 0.25, 0.206, 0.174, 0.143, 0.111, 0.072, 0.05]),
  },
  'font-family': {
    system: 'system-ui, -apple-system, BlinkMacSystemFont, "Segoe UI", Roboto, "Helvetica Neue", Arial, sans-serif',
    'jet-brains-mono': '"JetBrains Mono", ui-monospace, monospace',
  },
  'font-weight': { 400: 400, 435: 435, 500: 500, 520: 520, 600: 600 },
  // An underscore stands for the decimal point.
  'spacing-size': {
    1: '0.25rem',
    2: '0.5rem',
    3: '0.75rem',
    4: '1rem',
    6: '1.5rem',
    8: '2rem',
    '0_5': '0.125rem',
    '1_5': '0.375rem',
  },
} satisfies Tokens

function shade<Steps extends Step = (typeof STEPS)[number]>(name: string) {
  return (step: Steps) => ref(`primitive-color-palette-${name}-${step}`)
}

/** All shades of one hue, lightest first. */
function family(steps: readonly Step[], hue: number, chroma: readonly number[]): Tokens {
  return Object.fromEntries(steps.map((step, index) => [step, oklch(LIGHTNESS[step], chroma[index] ?? 0, hue)]))
}
