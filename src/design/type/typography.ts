import * as stylex from '@stylexjs/stylex'

const font = (token: string) => `var(--mw-semantic-font-${token})`

const text = (family: string, size: number, weight: string, lineHeight: string, spacing: string) => ({
  fontFamily: font(`family-${family}`),
  fontSize: font(`size-${size}`),
  fontStyle: 'normal',
  fontWeight: font(`weight-${weight}`),
  letterSpacing: font(`letter-spacing-${spacing}`),
  lineHeight: font(`line-height-${lineHeight}`),
  textTransform: 'none',
})

const wrapping = { overflowWrap: 'anywhere', whiteSpace: 'normal' }

/** The text styles. */
export const typography = stylex.create({
  body: text('body', 14, 'regular', 'relaxed', 'normal'),
  control: text('body', 14, 'control', 'relaxed', 'normal'),
  label: text('body', 14, 'control', 'relaxed', 'normal'),
  compactLabel: text('body', 14, 'control', 'compact', 'normal'),
  formLabel: text('body', 14, 'control', 'compact', 'normal'),
  fieldLabel: text('body', 14, 'control', 'compact', 'normal'),
  itemTitle: text('body', 14, 'control', 'compact', 'normal'),
  navigation: text('body', 14, 'control', 'compact', 'normal'),
  metadata: text('body', 13, 'regular', 'metadata', 'normal'),
  caption: text('body', 12, 'regular', 'relaxed', 'normal'),
  prose: text('body', 15, 'regular', 'reading', 'normal'),
  conversation: text('body', 15, 'regular', 'reading', 'normal'),
  input: {
    ...text('body', 14, 'regular', 'relaxed', 'normal'),
    // Smaller in a wide window.
    fontSize: 'var(--mw-semantic-typography-role-input-font-size)',
  },
  title: { ...text('body', 15, 'header', 'relaxed', 'normal'), ...wrapping },
  pageTitle: { ...text('display', 21, 'semibold', 'page-title', 'tight'), ...wrapping },
  display: { ...text('display', 40, 'semibold', 'display', 'display'), ...wrapping },
  // Code shows each character as it is.
  code: { ...text('monospace', 13, 'regular', 'metadata', 'normal'), fontVariantLigatures: 'none' },
  shortcut: text('body', 12, 'control', 'relaxed', 'normal'),
  emoji: text('body', 19, 'regular', 'none', 'normal'),
  emojiLarge: text('body', 48, 'regular', 'display', 'normal'),
})

export type TypographyVariant = keyof typeof typography
