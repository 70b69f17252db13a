import { ref, type Tokens } from './css-values.ts'

/** Family, size, weight, line height and letter spacing of each text style. */
const ROLES = {
  body: ['body', 14, 'regular', 'relaxed', 'normal'],
  control: ['body', 14, 'control', 'relaxed', 'normal'],
  label: ['body', 14, 'control', 'relaxed', 'normal'],
  'compact-label': ['body', 14, 'control', 'compact', 'normal'],
  'form-label': ['body', 14, 'control', 'compact', 'normal'],
  'field-label': ['body', 14, 'control', 'compact', 'normal'],
  'item-title': ['body', 14, 'control', 'compact', 'normal'],
  navigation: ['body', 14, 'control', 'compact', 'normal'],
  metadata: ['body', 13, 'regular', 'metadata', 'normal'],
  caption: ['body', 12, 'regular', 'relaxed', 'normal'],
  prose: ['body', 15, 'regular', 'reading', 'normal'],
  conversation: ['body', 15, 'regular', 'reading', 'normal'],
  input: ['body', 16, 'regular', 'relaxed', 'normal'],
  title: ['body', 15, 'header', 'relaxed', 'normal'],
  'page-title': ['display', 21, 'semibold', 'page-title', 'tight'],
  display: ['display', 40, 'semibold', 'display', 'display'],
  code: ['monospace', 13, 'regular', 'metadata', 'normal'],
  shortcut: ['body', 12, 'control', 'relaxed', 'normal'],
  emoji: ['body', 19, 'regular', 'none', 'normal'],
  'emoji-large': ['body', 48, 'regular', 'relaxed', 'normal'],
} as const

export const typography: Tokens = Object.fromEntries(
  Object.entries(ROLES).map(([role, [family, size, weight, lineHeight, letterSpacing]]) => [
    role,
    {
      'font-family': ref(`semantic-font-family-${family}`),
      'font-size': ref(`semantic-font-size-${size}`),
      'font-weight': ref(`semantic-font-weight-${weight}`),
      'line-height': ref(`semantic-font-line-height-${lineHeight}`),
      'letter-spacing': ref(`semantic-font-letter-spacing-${letterSpacing}`),
    },
  ]),
)
