import { expect, test } from 'vitest'
import { readReceived } from './received-json.ts'

const evil = 'invoice\u202Egnp.exe'

test('names lose the marks that turn the writing direction, texts keep them', () => {
  const message = (name: string) => ({ text: evil, authorName: name, attachments: [{ key: `k/${evil}`, name }] })
  const [given, shown] = [evil, 'invoicegnp.exe'].map(name => ({ items: [message(name)], attachments: [name] }))
  const json = JSON.stringify(given)
  for (const text of [json, json.replaceAll('\u202E', '\\u202e')]) expect(readReceived(text)).toEqual(shown)
})

test('names keep other marks, and what is no JSON is nothing', () => {
  expect(readReceived('{"name": "שלום\u200F!"}')).toEqual({ name: 'שלום\u200F!' })
  expect(readReceived(`no JSON ${evil}`)).toBeUndefined()
})
