import type { ThemeRegistration } from 'shiki/core'

const settingsOf = (color: string, scope: readonly string[], fontStyle?: 'italic') => ({
  scope: [...scope],
  settings: { foreground: color, fontStyle },
})

/** Its colours are the design system's names, so that a token's colour says which class it gets. */
export const messageCodeTheme: ThemeRegistration = {
  name: 'marrowind',
  displayName: 'Marrowind',
  type: 'dark',
  fg: 'textDefault',
  bg: 'backgroundMuted',
  colors: { 'editor.selectionBackground': 'backgroundAccentTint' },
  settings: [
    { settings: { foreground: 'textDefault', background: 'backgroundMuted' } },
    settingsOf('textCodeComment', ['comment', 'punctuation.definition.comment'], 'italic'),
    settingsOf('textCodeKeyword', ['keyword', 'storage', 'entity.name.type', 'support.type', 'support.class']),
    settingsOf('textCodeString', ['string', 'constant.other.symbol', 'markup.inline.raw']),
    settingsOf('textCodeNumber', [
      'constant.numeric',
      'constant.language',
      'constant.character',
      'entity.other.attribute-name',
    ]),
    settingsOf('textCodeFunction', ['entity.name.function', 'support.function', 'entity.name.tag']),
    settingsOf('textDefault', ['punctuation', 'keyword.operator']),
    settingsOf('textDestructive', ['invalid', 'invalid.illegal']),
    settingsOf('textSuccess', ['markup.inserted', 'punctuation.definition.inserted']),
    settingsOf('textDestructive', ['markup.deleted', 'punctuation.definition.deleted']),
  ],
}

const classes = new Map([
  ['textCodeKeyword', 'mw-code-keyword'],
  ['textCodeFunction', 'mw-code-function'],
  ['textCodeString', 'mw-code-string'],
  ['textCodeNumber', 'mw-code-number'],
  ['textCodeComment', 'mw-code-comment'],
  ['textSuccess', 'mw-code-inserted'],
  ['textDestructive', 'mw-code-invalid'],
])

export const codeColorClass = (color: string | undefined): string | undefined => classes.get(color ?? '')
