import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test, vi } from 'vitest'
import { applyUpdate, Doc, encodeStateAsUpdate } from 'yjs'
import { readBytes, writeBytes } from '../files/stored-files.ts'
import { passOnText } from '../places/live-texts.ts'
import { changesOf } from '../server/change.ts'
import { openStore } from '../server/store.ts'
import { liveDocuments } from './docs.ts'
import { openDocument } from './shared-document.ts'

function wordsOf(state: Uint8Array) {
  const doc = new Doc()
  applyUpdate(doc, state)
  return doc.getXmlFragment('default').toJSON()
}

test('a text that an earlier start didn’t get to reaches its document', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'docs-'))
  onTestFinished(() => rmSync(folder, { recursive: true }))
  const store = openStore(join(folder, 'data.jsonl'))
  const change = changesOf(store)
  change(context => {
    writeBytes(context, 'doc:p-1:o-1', encodeStateAsUpdate(new Doc()), 'application/octet-stream')
    passOnText(context, { projectId: 'p-1', id: 'o-1' }, 'Late')
  })
  const documents = liveDocuments(store, change)
  const kept = () => wordsOf(readBytes(store, 'doc:p-1:o-1') ?? new Uint8Array())
  await vi.waitFor(() => expect(kept()).toBe('<paragraph>Late</paragraph>'), { timeout: 10_000 })
  documents.stop()
  store.close()
})

test('a document that can’t be kept yet closes once it is', () => {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  const save = vi.fn().mockImplementationOnce(() => {
    throw new Error('The disk is full')
  })
  const onClose = vi.fn()
  const document = openDocument({ stored: undefined, save, onClose })
  document.doc.getText('title').insert(0, 'Pier')
  document.close()
  expect(onClose).not.toHaveBeenCalled()
  vi.advanceTimersByTime(10_000)
  expect(save).toHaveBeenCalledTimes(2)
  expect(onClose).toHaveBeenCalledOnce()
})
