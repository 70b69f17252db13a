import { strict, strictClass } from '../strict.ts'

/** What is copied at once, by its types. */
export class ClipboardItem {
  readonly data: Readonly<Record<string, unknown>>

  constructor(data: Readonly<Record<string, unknown>>) {
    this.data = data
  }
}
strictClass(ClipboardItem)

let copied = ''

/** Its own, so that a test never touches the person's. It keeps text only. */
export const clipboard = strict<Pick<Electron.Clipboard, 'readText' | 'write' | 'writeText'>>('clipboard', {
  readText: async () => copied,
  writeText: async text => void (copied = text),
  async write(items) {
    for (const { data } of items as unknown as ClipboardItem[]) copied = String(data['text/plain'])
  },
})
