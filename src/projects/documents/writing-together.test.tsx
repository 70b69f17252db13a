import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { readSyncMessage, writeSyncStep1, writeUpdate } from 'y-protocols/sync'
import { cdp, userEvent } from 'vitest/browser'
import { Doc } from 'yjs'
import { randomId } from '#core/random-id.ts'
import { defaultToaster } from '#kit/overlays/toast/toaster.ts'
import { render } from '#src/lib/testing/render.tsx'
import { RecordsProvider } from '#src/records/records-binding.tsx'
import { fakeBackend } from '#src/records/testing/fake-backend.ts'
import { createLiveRecordsStore } from '#src/store/create-live-records-store.ts'
import type { LiveRecordsStore } from '#src/store/live-records-store.ts'
import { decoderOf, written } from './live-doc-frames.ts'
import { openLiveDoc } from './open-live-doc.ts'
import { isLost } from '#src/host/drafts/lost-drafts.ts'
import { findTexts } from '#src/host/drafts/text-records.ts'
import { endSession } from '#src/lib/session-scope.ts'
import { UnsentDocuments } from './unsent-documents.tsx'
import { unsentDocs } from './unsent-docs.ts'

let service: Doc
/** How long a frame travels. */
const TRAVEL_MS = 30

let isCut = false

/** A window's way to a service that passes on what each writes. */
class SlowRoad extends EventTarget {
  static readonly OPEN = 1
  readyState = 1
  constructor() {
    super()
    roads.add(this)
    service.on('update', this.#passOn)
    setTimeout(() => {
      if (isCut) return this.lose()
      this.dispatchEvent(new Event('open'))
      const user = { id: 'u1', name: 'Mara', color: '#0b6bcb', kind: 'person' }
      this.#say({ type: 'doc.meta', user, canWrite: true, seeded: service.getXmlFragment('default').length > 0 })
      this.#sync(written(encoder => writeSyncStep1(encoder, service)))
    }, TRAVEL_MS)
  }
  readonly #passOn = (update: Uint8Array, origin: unknown) => {
    if (origin !== this) this.#sync(written(encoder => writeUpdate(encoder, update)))
  }
  #sync(bytes: Uint8Array | undefined) {
    if (bytes) this.#say({ type: 'yjs.sync', data: btoa(String.fromCharCode(...bytes)) })
  }
  #say(frame: object) {
    const data = JSON.stringify(frame)
    setTimeout(() => this.dispatchEvent(new MessageEvent('message', { data })), TRAVEL_MS)
  }
  send(text: string) {
    const { type, data } = JSON.parse(text)
    if (type !== 'yjs.sync') return roads.forEach(road => road !== this && road.#say({ type, data }))
    const bytes = Uint8Array.from(atob(data), letter => letter.charCodeAt(0))
    setTimeout(
      () => this.#sync(written(reply => void readSyncMessage(decoderOf(bytes), reply, service, this))),
      TRAVEL_MS,
    )
  }
  lose(code = 1006) {
    this.close()
    this.dispatchEvent(new CloseEvent('close', { code }))
  }
  close() {
    this.readyState = 3
    roads.delete(this)
    service.off('update', this.#passOn)
  }
}
const roads = new Set<SlowRoad>()
function cut(code?: number) {
  isCut = true
  for (const road of roads) road.lose(code)
}
const pause = (ms: number) => new Promise(resolve => setTimeout(resolve, ms))

function open(stored: string, persistence?: LiveRecordsStore) {
  const element = document.createElement('div')
  document.body.append(element)
  const record = { projectId: 'p1', id: 'o1', title: 'Tides' }
  const doc = openLiveDoc({ element, record, viewer: { id: 'u1', name: 'Mara' }, persistence, keep: async () => true })
  doc.setCanEdit(true)
  doc.setStored(stored)
  return doc
}
async function type({ editor }: ReturnType<typeof open>, text: string, every: number) {
  for (const letter of text) {
    editor.view.dispatch(editor.state.tr.insertText(letter))
    await pause(every)
  }
}

beforeEach(() => {
  isCut = false
  service = new Doc()
  vi.stubGlobal('WebSocket', SlowRoad)
})
afterEach(() => void vi.unstubAllGlobals())

const bothReady = async (...docs: readonly ReturnType<typeof open>[]) => {
  await vi.waitFor(() => expect(docs.every(({ editor }) => editor.isEditable)).toBe(true))
  await pause(4 * TRAVEL_MS)
}

test.each([
  { place: 'a new document', stored: '', before: '' },
  { place: 'a new line', stored: 'First', before: 'First\n\n' },
])('two who begin at once in $place keep every letter in its place', async ({ stored, before }) => {
  const [one, two] = [open(stored), open(stored)]
  await bothReady(one, two)
  if (before) {
    one.editor
      .chain()
      .setTextSelection('First'.length + 1)
      .splitBlock()
      .run()
    await pause(4 * TRAVEL_MS)
  }
  for (const { editor } of [one, two]) editor.commands.setTextSelection(editor.state.doc.content.size - 1)
  await Promise.all([type(one, 'abcdefgh', 20), type(two, '12345678', 27)])
  await vi.waitFor(() => expect(two.editor.getText()).toBe(one.editor.getText()))
  expect([`${before}abcdefgh12345678`, `${before}12345678abcdefgh`]).toContain(one.editor.getText())
  const undo = new InputEvent('beforeinput', { inputType: 'historyUndo', bubbles: true, cancelable: true })
  one.editor.view.dom.dispatchEvent(undo) // as from the menu
  expect(undo.defaultPrevented).toBe(true)
  expect(one.editor.getText()).not.toContain('abcdefgh')
  one.close()
  two.close()
})

/** A hand needs longer from the mouse to the keys. The editor puts its cursor back for a moment after it got the focus. */
const TO_THE_KEYS_MS = 300

test('the cursor stays where its owner puts it while others write', async () => {
  const [one, two] = [open('ab\n\nc'), open('ab\n\nc')]
  await bothReady(one, two)
  await userEvent.click(one.editor.view.dom.querySelector('p') ?? one.editor.view.dom)
  two.editor.commands.setTextSelection(5)
  await pause(TO_THE_KEYS_MS)
  const others = type(two, 'x'.repeat(100), 5)
  for (let time = 0; time < 10; time++) await userEvent.keyboard('{Home}<{End}>')
  await others
  expect(one.editor.getText()).toMatch(/^<{10}ab>{10}\n/)
  one.close()
  two.close()
})

test.each(['compositionend', 'blur'])(
  'what others write waits for a word that is being composed, until %s',
  async end => {
    const [one, two] = [open('ab'), open('ab')]
    await bothReady(one, two)
    const { dom } = one.editor.view
    dom.dispatchEvent(new CompositionEvent('compositionstart'))
    await type(two, 'xy', 20)
    await pause(4 * TRAVEL_MS)
    expect(one.editor.getText()).toBe('ab')
    dom.dispatchEvent(new Event(end))
    await vi.waitFor(() => expect(one.editor.getText()).toBe(two.editor.getText()), 4000)
    one.close()
    two.close()
  },
)

const RESTS_MS = 3200

test.each([
  { rests: '한', keys: ['그', '글'], isOpen: false, written: '한글' },
  { rests: 'にほん', keys: ['日本'], isOpen: true, written: '日本' },
])('$rests, left open for seconds, becomes $written while others write in its line', async word => {
  const [one, two] = [open('ab'), open('ab')]
  await bothReady(one, two)
  one.editor.commands.focus('end')
  await pause(TO_THE_KEYS_MS)
  const compose = (text: string) =>
    cdp().send('Input.imeSetComposition', { text, selectionStart: text.length, selectionEnd: text.length })
  await compose(word.rests)
  await pause(RESTS_MS)
  two.connection.awareness.setLocalStateField('cursor', null)
  await pause(4 * TRAVEL_MS)
  expect(one.editor.view.composing, 'others may come and go').toBe(true)
  two.editor.commands.setTextSelection('a'.length + 1)
  await type(two, 'xyz', 50)
  await pause(4 * TRAVEL_MS)
  expect(one.editor.view.composing).toBe(word.isOpen)
  for (const text of word.keys) await compose(text)
  await cdp().send('Input.insertText', { text: word.keys.at(-1) ?? '' })
  const both = `axyzb${word.written}`
  await vi.waitFor(() => expect([one, two].map(({ editor }) => editor.getText())).toEqual([both, both]))
  one.close()
  two.close()
})

test('the next word is as bold as its writer wants it while others write', async () => {
  const [one, two] = [open('ab\n\nc'), open('ab\n\nc')]
  await bothReady(one, two)
  one.editor
    .chain()
    .setTextSelection('ab'.length + 1)
    .toggleBold()
    .run()
  await type(two, 'xy', 20)
  await pause(4 * TRAVEL_MS)
  await type(one, 'z', 0)
  expect(one.editor.getHTML()).toContain('<strong>z</strong>')
  one.close()
  two.close()
})

test('who writes keeps the caret, their last blank and a new line while an agent changes another part', async () => {
  const doc = open('High\n\nLow')
  await bothReady(doc)
  const { editor } = doc
  editor.commands.insertContentAt(editor.state.doc.content.size, { type: 'paragraph' })
  editor.commands.setTextSelection('High'.length + 1)
  await type(doc, ' ', 0)
  doc.write(text => text.replace('Low', 'Lower\n\nLowest'))
  await type(doc, 'at noon', 0)
  expect(editor.getText()).toBe('High at noon\n\nLower\n\nLowest\n\n')
  doc.close()
})

test('pictures between words, and lists below tasks, are there for everybody', async () => {
  const doc = open('Press ![Save](https://tide.example/save.png) twice\n\n- [ ] Pack\n  - [ ] Socks')
  await bothReady(doc)
  expect(doc.editor.getText()).toMatch(/^Press\s+twice\s+Pack\s+Socks$/)
  expect(doc.editor.getHTML()).toContain('save.png')
  doc.close()
})

test('what was written offline goes out with the connection, though the document is closed', async () => {
  const persistence = createLiveRecordsStore({ dbName: randomId() })
  const doc = open('High', persistence)
  await bothReady(doc)
  cut()
  await type(doc, 'Very ', 0)
  doc.close()
  const update = vi.fn((input: Record<string, unknown>) => input)
  const { client, transport } = fakeBackend({ 'output.update': update })
  render(
    <RecordsProvider client={client} transport={transport} persistence={persistence}>
      <UnsentDocuments />
    </RecordsProvider>,
  )
  await pause(100)
  isCut = false
  await vi.waitFor(() => expect(service.getXmlFragment('default').toJSON()).toContain('Very High'), 10_000)
  await vi.waitFor(() => expect(update.mock.lastCall?.[0]).toMatchObject({ id: 'o1', content: 'Very High' }))
  expect(unsentDocs.get()).toEqual([])
})

test('what was written offline is given back when the session ends', async () => {
  const doc = open('High')
  await bothReady(doc)
  cut()
  await type(doc, 'Very ', 0)
  endSession()
  expect(findTexts(isLost)).toMatchObject([{ text: 'Very High' }])
  doc.close()
})

test('who signs out when all was saved is given nothing back', async () => {
  const doc = open('High')
  await bothReady(doc)
  const known = findTexts(isLost).length
  await type(doc, 'Very ', 0)
  await pause(4 * TRAVEL_MS)
  cut(4003) // the service ends it before the page knows that it is signed out
  endSession()
  expect(findTexts(isLost)).toHaveLength(known)
  doc.close()
})

test('what is pasted stays as it was, and what is copied reads like its original', async () => {
  const doc = open('- high\n- low\n\nNoon')
  await bothReady(doc)
  const { editor } = doc
  editor.commands.selectAll()
  expect(editor.view.serializeForClipboard(editor.state.selection.content()).text).toBe('high\nlow\n\nNoon')
  editor.view.pasteText('__init__ = w * h * 2')
  expect(editor.getHTML()).toMatch(/<p[^>]*>__init__ = w \* h \* 2<\/p>/)

  const paste = (clipboardData: DataTransfer) => {
    editor.view.dom.dispatchEvent(new ClipboardEvent('paste', { clipboardData, bubbles: true, cancelable: true }))
    expect(defaultToaster.toasts()).toMatchObject([{ title: 'Only text can be added to a document' }])
    defaultToaster.dismiss()
  }
  const picture = new DataTransfer()
  picture.items.add(new File(['…'], 'harbour.png', { type: 'image/png' }))
  paste(picture)
  const letter = new DataTransfer()
  letter.setData(
    'text/html',
    '<p>Dear Ann</p><img src="FILE:///C:/Temp/pier.png"><img src="https://tide.example/a.png">',
  )
  paste(letter)
  expect(editor.getHTML()).toMatch(/Dear Ann(?!.*C:).*tide/)
  doc.close()
})
