import { copyFile, rm } from 'node:fs/promises'
import { join } from 'node:path'
import { fromPage } from '../addresses.ts'
import { downloadFolder } from '../browser/chromium.ts'
import { goesAhead } from '../refusable.ts'
import type { Page } from '../windows/page.ts'
import type { WebContents } from '../windows/web-contents.ts'
import { DownloadItem } from './download-item.ts'
import { defaultSession } from './session.ts'

/** Downloads that a page starts: the browser loads them, the application decides whether and where to. */
export function followDownloads(page: Page, contents: WebContents): void {
  const items = new Map<string, DownloadItem>()

  page.on('Page.downloadWillBegin', ({ guid, url, suggestedFilename: name }) => {
    const item = new DownloadItem({ urls: [fromPage(url)], name }, () =>
      page.browser.tell('Browser.cancelDownload', { guid }),
    )
    if (!goesAhead(defaultSession, 'will-download', item, contents)) return item.cancel()
    item.choosePath()
    items.set(guid, item)
  })

  page.on('Page.downloadProgress', ({ guid, state, receivedBytes }) => {
    const item = items.get(guid)
    if (!item) return
    if (state === 'inProgress') return item.advance(receivedBytes)
    items.delete(guid)
    if (state === 'completed') void keep(join(downloadFolder(), guid), item)
    else item.finish('interrupted')
  })
}

async function keep(file: string, item: DownloadItem): Promise<void> {
  await copyFile(file, item.getSavePath())
  await rm(file)
  item.finish('completed')
}
