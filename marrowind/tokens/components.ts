import { IDENTITY_HUES } from './colors.ts'
import { black, faded, mixed, ref, themed, type Tokens } from './css-values.ts'
import { green } from './primitives.ts'

const text = (name: string) => ref(`semantic-color-text-${name}`)
const background = (name: string) => ref(`semantic-color-background-${name}`)
const identity = (hue: string) => background(`identity-${hue}`)

/** Seen through as much as the material's opacity says. */
const surface = (material: string) =>
  `color-mix(in oklab, ${ref(`semantic-material-surface-${material}`)} ` +
  `calc(${ref(`semantic-material-opacity-${material}`)} * 100%), transparent)`

const TONES = ['success', 'warning', 'destructive', 'information']
const ofTones = (value: (tone: string) => string): Tokens => Object.fromEntries(TONES.map(tone => [tone, value(tone)]))

export const components = {
  'surface-material-background': {
    base: surface('base'),
    content: surface('content'),
    overlay: surface('overlay'),
    composer: surface('composer'),
  },
  'card-color': { 'background-default': background('raised'), 'text-default': text('default') },
  'gif-picker-size': { 'width-default': '22rem', 'height-default': '27rem' },
  'emoji-picker-size': { 'height-default': '21.25rem', 'height-group-maximum': '6rem' },
  'emoji-image-size': { 'width-default': '1.375em', 'length-drop': '-0.3em' },
  'switch-size': { 'width-default': '2rem', 'width-thumb': '0.875rem', 'height-default': '1.125rem' },
  'window-control': {
    size: {
      'diameter-default': '0.75rem',
      'width-macos': '84px',
      'width-macos-compact': '80px',
      'width-windows': '150px',
    },
    'color-background': {
      close: 'color(srgb 0.96 0.37 0.34 / 1)',
      minimize: 'color(srgb 0.97 0.74 0.2 / 1)',
      maximize: 'color(srgb 0.2 0.78 0.29 / 1)',
    },
  },
  'identity-color': {
    background: Object.fromEntries(IDENTITY_HUES.map(hue => [`${hue}-tint`, faded(identity(hue), 22)])),
    text: Object.fromEntries(IDENTITY_HUES.map(hue => [hue, mixed(identity(hue), 55, text('default'))])),
  },
  avatar: {
    'size-diameter': { 'extra-small': '1rem', small: '1.5rem', medium: '2rem', default: '2.5rem', large: '4rem' },
    'font-size-fill': '40cqw',
  },
  'table-size-width-cell': { minimum: '8rem', truncated: '16rem' },
  'checkbox-size-width-default': '1rem',
  'indicator-size-width': { default: '0.5rem', small: '0.375rem' },
  'slider-size-width-thumb': '1rem',
  'sparkline-size': { 'width-default': '4rem', 'height-default': ref('semantic-size-height-mark') },
  'chart-size-height': { default: '15rem', small: '10rem' },
  mark: {
    'color-text-default': text('default'),
    'opacity-content': { solid: 1, strong: 0.64, medium: 0.36, faint: 0.16 },
  },
  'alert-color': {
    background: { default: background('neutral-tint-rest'), ...ofTones(tone => background(`${tone}-subtle`)) },
    text: { default: text('default'), ...ofTones(text) },
    border: { default: ref('semantic-color-border-default'), ...ofTones(tone => faded(background(tone), 16)) },
  },
  'button-color': {
    background: {
      primary: { rest: background('strong-rest'), hover: background('strong-hover') },
      secondary: {
        rest: ref('semantic-material-background-field-rest'),
        hover: ref('semantic-material-background-field-hover'),
      },
      destructive: { rest: background('destructive-tint-rest'), hover: background('destructive-tint-hover') },
      success: { rest: background('success'), hover: themed(green(500), green(200)) },
    },
    text: {
      'on-primary': text('on-inverse'),
      destructive: text('destructive'),
      'destructive-on-scrim': text('destructive-on-scrim'),
      'on-success': text('on-success'),
    },
  },
  popup: {
    color: {
      'background-default': surface('overlay'),
      'text-default': text('default'),
      'border-default': ref('semantic-color-border-default'),
    },
    'material-blur-radius-default': ref('semantic-material-blur-radius-base'),
  },
  'icon-size-width': { small: '0.75rem', medium: '1rem', large: '1.5rem', inline: '1em' },
  'scroll-area': { 'size-width-scrollbar': '0.5rem', 'color-background-thumb': faded(text('muted'), 30) },
  'picture-control-color-background': { default: black(0.56), hover: black(0.68), pressed: black(0.78) },
  'call-size': { 'diameter-avatar': '6rem', 'height-control': ref('semantic-size-height-target-touch') },
  'board-color-background-card': themed(background('raised'), background('muted')),
} satisfies Tokens
