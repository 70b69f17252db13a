import { colors } from './colors.ts'
import { black, faded, ref, themed, white, type Tokens } from './css-values.ts'
import { neutral, red } from './primitives.ts'

const SPACES = ['1', '2', '3', '4', '6', '8', '0_5', '1_5']
const TONES = ['destructive', 'success', 'warning', 'information', 'accent']
const FONT_SIZES = [12, 13, 14, 15, 16, 17, 19, 21, 29, 40, 48]

const space = (step: string) => ref(`primitive-spacing-size-${step}`)
const weight = (value: number) => ref(`primitive-font-weight-${value}`)
const system = ref('primitive-font-family-system')

/** A tone that washes in from the start of a line. */
const wash = (tone: string) =>
  `linear-gradient(105deg, ${faded(ref(`semantic-color-background-${tone}`), 16)}, transparent 72%)`

/** Noise of one grey whose strength varies. The matrix sets the colour and keeps 8 % of the noise's own alpha. */
const GRAIN = `
  <svg xmlns='http://www.w3.org/2000/svg' width='180' height='180'>
    <filter id='n' x='0' y='0' width='100%' height='100%'>
      <feTurbulence type='fractalNoise' baseFrequency='0.85' numOctaves='2' stitchTiles='stitch'/>
      <feColorMatrix values='0 0 0 0 0.5 0 0 0 0 0.5 0 0 0 0 0.5 0 0 0 0.08 0'/>
    </filter>
    <rect width='100%' height='100%' filter='url(#n)'/>
  </svg>`
const grain = `url("data:image/svg+xml,${GRAIN.replace(/\n\s*/g, '').replace(/[<>#%]/g, encodeURIComponent)}")`

export const semantics = {
  color: colors,
  'radius-corner': {
    small: '0.25rem',
    medium: '0.5rem',
    large: '0.75rem',
    'extra-large': '0.875rem',
    panel: '1rem',
    window: '1.25rem',
    full: '9999px',
  },
  border: { width: { hairline: '1px', outline: '1.5px' }, 'offset-outline': '2px' },
  shadow: {
    elevation: {
      small: `0 1px 2px ${themed(black(0.06), black(0.3))}`,
      medium: `0 8px 24px ${themed(black(0.08), black(0.4))}`,
      large: `0 16px 48px ${themed(black(0.12), black(0.5))}`,
      edge: `inset 0 0 0 1px ${themed(black(0.06), white(0.08))}`,
    },
    outline: {
      focus: `0 0 0 1.5px ${ref('semantic-color-outline-focus')}`,
      invalid: `0 0 0 1.5px ${themed(red(400), red(300))}`,
    },
    'highlight-glass': `inset 0 1px 0 ${themed(white(0.4), white(0.1))}`,
  },
  material: {
    'background-field': {
      rest: themed(faded(neutral(950), 3.5), faded(neutral(50), 4.5)),
      hover: themed(faded(neutral(950), 6), faded(neutral(50), 7)),
    },
    surface: {
      base: themed(neutral(100), neutral(950)),
      content: themed(neutral(0), neutral(900)),
      overlay: themed(neutral(0), neutral(850)),
      composer: themed(neutral(0), neutral(850)),
    },
    opacity: { base: 0.6, content: 0.98, overlay: 0.98, composer: 0.72 },
    'blur-radius': { base: '40px', content: '0px', overlay: '24px', composer: '24px' },
    saturation: { base: 1, overlay: 1 },
  },
  'gradient-background': { ...Object.fromEntries(TONES.map(tone => [`${tone}-subtle`, wash(tone)])), grain },
  font: {
    family: { body: system, display: system, monospace: ref('primitive-font-family-jet-brains-mono') },
    size: Object.fromEntries(FONT_SIZES.map(size => [size, `${size / 16}rem`])),
    'line-height': {
      none: 1,
      compact: '1.125rem',
      relaxed: '1.25rem',
      reading: '1.3125rem',
      metadata: '1.0625rem',
      'page-title': '1.625rem',
      display: 1.1,
      proportional: 1.5,
    },
    weight: {
      regular: weight(400),
      control: weight(435),
      header: weight(520),
      medium: weight(500),
      semibold: weight(600),
    },
    'letter-spacing': { tight: '0em', normal: '0em', display: '-0.01em' },
  },
  motion: {
    duration: {
      spin: '800ms',
      pulse: '2000ms',
      'wait-delay': '200ms',
      'wait-minimum': '500ms',
      highlight: '700ms',
      hold: '1200ms',
      fast: '120ms',
      exit: '90ms',
      standard: '220ms',
      emphasis: '320ms',
      stagger: '20ms',
      'block-tick': '110ms',
    },
    easing: {
      standard: 'cubic-bezier(0.2, 0, 0, 1)',
      exit: 'cubic-bezier(0.3, 0, 1, 1)',
      spring: 'cubic-bezier(0.34, 1.36, 0.64, 1)',
    },
    scale: { time: 1, enter: 0.96 },
    offset: { rise: space('2'), nudge: space('1') },
    'blur-reveal': '0.25rem',
  },
  spacing: {
    size: Object.fromEntries(SPACES.map(step => [step, space(step)])),
    gap: { pair: space('1'), section: space('8') },
    'padding-control': space('2'),
  },
  size: {
    height: {
      'extra-small': '1.5rem',
      small: '1.75rem',
      medium: '2rem',
      large: '2.25rem',
      target: '1.5rem',
      'target-touch': '2.75rem',
      'dialog-large': '44rem',
      shell: '28rem',
      'pane-header': '3rem',
      'sidebar-cover': '8rem',
      'command-list-maximum': '18rem',
      'composer-maximum': '18rem',
      'textarea-minimum': '4rem',
      mark: '1.25rem',
      'skeleton-line-small': '0.5rem',
      'skeleton-card': '4rem',
      'skeleton-card-large': '6rem',
      'empty-small': '10rem',
      'empty-medium': '16rem',
      track: '0.375rem',
      'attachment-preview': '6rem',
      'media-maximum': '20rem',
      'title-bar': '2.5rem',
      'card-cover': '4rem',
      'popup-maximum': '32rem',
      'mark-large': '3rem',
    },
    width: {
      'dialog-large': '64rem',
      dialog: '32rem',
      'dialog-wide': '48rem',
      drawer: '24rem',
      'reading-content': '40rem',
      swatch: '7rem',
      sidebar: '15.25rem',
      'thread-preview': '28rem',
      'thread-preview-title': '14rem',
      'pane-title-minimum': '8rem',
      'plain-field-minimum': '4rem',
      'pane-search': '15rem',
      'sidebar-minimum': '13.25rem',
      'sidebar-maximum': '17.25rem',
      'alert-dialog': '28rem',
      popover: '18rem',
      'tooltip-maximum': '18rem',
      toast: '24rem',
      approval: '28rem',
      label: '5rem',
      'skeleton-short': '5rem',
      'skeleton-medium': '8rem',
      'skeleton-long': '12rem',
      command: '24rem',
      page: '80rem',
      'sidebar-compact': '11.25rem',
      'board-column-minimum': '12rem',
      'board-column-maximum': '20rem',
      'media-maximum': '25rem',
      'content-narrow': '28rem',
      'content-wide': '56rem',
      rail: '72px',
      aside: '20rem',
      'tile-small': '8rem',
      'tile-medium': '12rem',
      'tile-large': '16rem',
      'field-small': '8rem',
      'field-medium': '12rem',
      'field-large': '16rem',
    },
    dimension: {
      scene: '18rem',
      specimen: '2rem',
      'specimen-small': '1.5rem',
      'specimen-large': '6rem',
      chip: '0.75rem',
      tile: '3rem',
    },
  },
  opacity: { content: { disabled: 0.5, faded: 0.6 }, tint: { faint: 0.09, rest: 0.16, strong: 0.28 } },
  'layer-order': { chrome: 50, 'sticky-cell': 1 },
} satisfies Tokens
