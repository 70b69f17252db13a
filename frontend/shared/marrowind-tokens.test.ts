import { expect, test } from 'vitest'
import { tokenSheet } from '../../marrowind/tokens/token-sheet.ts'
import { createTokenReader, tokenHex, type Theme } from './marrowind-tokens.ts'

const { tokenCss, tokenPx } = createTokenReader(tokenSheet())

test.each<[string, Theme, string]>([
  ['semantic-color-background-content', 'light', '#fbfcfd'],
  ['semantic-color-background-content', 'dark', '#0f1216'],
  ['semantic-color-text-default', 'light', '#040608'],
  ['semantic-color-text-default', 'dark', '#e6e8eb'],
  // 7 % of #040608 on white, 10 % of neutral 50 on black
  ['semantic-color-border-default', 'light', '#edeeee'],
  ['semantic-color-border-default', 'dark', '#181919'],
])('%s in the %s theme is %s', (name, theme, hex) => {
  expect(tokenHex(`--mw-${name}`, theme)).toBe(hex)
})

test.each([
  ['semantic-color-background-tint-data-rest', 'Marrowind has no token --mw-tint-color'],
  ['component-popup-color-background-default', 'Marrowind has no token'],
  ['component-window-control-color-background-close', "Can't read the Marrowind colour color(srgb"],
])('the colour of %s can’t be read', (name, message) => {
  expect(() => tokenHex(`--mw-${name}`)).toThrow(message)
})

test('a sheet declares what its tokens refer to, and the last value counts', () => {
  const { tokenCss } = createTokenReader(
    '--mw-a: 1px;\r\n  --mw-b: calc(var(--mw-a) + var(--mw-c));\r\n--mw-c: 2px;\r\n--mw-a: 3px;',
  )
  expect(tokenCss(['--mw-b', '--mw-a'])).toBe(
    ':root{color-scheme:light dark;--mw-b:calc(var(--mw-a) + var(--mw-c));--mw-a:3px;--mw-c:2px}',
  )
})

test('the real sheet', () => {
  expect(tokenPx('--mw-semantic-radius-corner-large')).toBe('12px')
  expect(tokenCss(['--mw-semantic-motion-duration-standard'])).toContain('standard:1ms')
})
