import { fromPage } from '../addresses.ts'
import { ipcMain } from '../ipc-main.ts'
import type { FromPage } from '../page/bridge-world.ts'
import { wire } from '../page/wire.ts'
import { mayCapture, mayShareScreen } from '../session/permissions.ts'
import { pressMenuKey } from '../system/menu-keys.ts'
import type { WebContents } from './web-contents.ts'

/** What a page tells the window around it. */
export type PageNews = {
  readonly focused: () => void
  readonly blurred: () => void
  readonly moved: () => void
  readonly titled: (title: string) => void
}

const { read } = wire()

/** What a page says: to the application, to its window, or to the stand-in. */
export async function hearPage(contents: WebContents, window: PageNews, text: string): Promise<void> {
  if (contents.isDestroyed()) return
  const message = read(text) as FromPage
  if (message.kind === 'send' || message.kind === 'invoke') {
    const frame = { senderFrame: contents.mainFrame, frameId: 1, processId: contents.id }
    const event = { type: 'frame', sender: contents, ...frame }
    if (message.kind === 'send') return void ipcMain.emit(message.channel, event, ...message.args)
    return reply(message.call, await ipcMain.answer(message.channel, event, message.args))
  }

  if (message.kind === 'media')
    return reply(message.call, { value: await mayCapture(contents, 'media', message.kinds) })
  if (message.kind === 'screen') return reply(message.call, { value: await mayShareScreen(contents, message) })
  if (message.kind === 'open') return contents.askForWindow({ ...message, url: fromPage(message.url) })
  if (message.kind === 'context-menu') return void contents.emit('context-menu', {}, message.params)
  if (message.kind === 'key') return pressMenuKey(message)
  if (message.kind === 'title') return window.titled(message.title)
  window[message.kind]()

  function reply(call: number, answer: { value: unknown; failure?: string }) {
    if (!contents.isDestroyed()) contents.post({ kind: 'answer', call, ...answer })
  }
}
