import { expect, test } from 'vitest'
import { withHarmlessNames } from './harmless-names.ts'

const evil = 'invoice\u202Egnp.exe'

test('names lose the marks that turn the writing direction, texts keep them', () => {
  const message = (name: string) => ({ text: evil, authorName: name, attachments: [{ key: `k/${evil}`, name }] })
  const [given, shown] = [evil, 'invoicegnp.exe'].map(name => ({ items: [message(name)], attachments: [name] }))
  expect(JSON.parse(withHarmlessNames(JSON.stringify(given)))).toEqual(shown)
  const escaped = JSON.stringify(given).replaceAll('\u202E', '\\u202e')
  expect(JSON.parse(withHarmlessNames(escaped))).toEqual(shown)
})

test('also in one of several lines; anything else stays as it is', () => {
  const line = (name: string) => JSON.stringify({ type: 'message', files: [{ name }] })
  expect(withHarmlessNames(`${line('a')}\n${line(evil)}\n`)).toBe(`${line('a')}\n${line('invoicegnp.exe')}\n`)
  for (const text of ['{"name": "שלום\u200F!"}', `no JSON ${evil}`]) expect(withHarmlessNames(text)).toBe(text)
})
