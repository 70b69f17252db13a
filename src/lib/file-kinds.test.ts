import { expect, test } from 'vitest'
import { codeLanguageOf, fileKindOf, pictureTypeOf } from './file-kinds.ts'

test.each([
  ['report.PDF', undefined, 'pdf'],
  ['report.bin', 'application/pdf; charset=binary', 'pdf'],
  ['notes.md', 'text/plain', 'markdown'],
  ['logo.svg', 'image/svg+xml', 'image'],
  ['Dockerfile', undefined, 'code', 'dockerfile'],
  ['Dockerfile.dev', undefined, 'unsupported'],
  ['home/.env', undefined, 'code', 'ini'],
  ['data.tsv', undefined, 'text'],
  ['sheet.xls', undefined, 'unsupported'],
  ['feed', 'application/atom+xml', 'code', 'xml'],
  ['main.ts', 'video/mp2t', 'code', 'typescript'],
  ['main.ts', 'video/vnd.dlna.mpeg-tts', 'code', 'typescript'],
  ['photo.json', 'image/png', 'image'],
  ['clip', 'video/mp4', 'video'],
  ['x.constructor', 'constructor', 'unsupported'],
])('%s with type %s is %s', (name, type, kind, language?: string) => {
  expect(fileKindOf(name, type)).toBe(kind)
  if (language) expect(codeLanguageOf(name, type)).toBe(language)
})

test('tells the type of a picture by its name', () => {
  expect(['a.PNG', 'a.jpg', 'a.zip', 'a.constructor'].map(pictureTypeOf)).toEqual(['image/png', 'image/jpeg', '', ''])
})
