import { randomUUID } from 'node:crypto'
import { type Chromium, HEADED } from './chromium.ts'
import { EMPTY_PAGE } from './relay.ts'

/** Opens an empty window and gives the id of its page. */
export async function openTarget(browser: Chromium): Promise<string> {
  if (HEADED) return openAppWindow(browser)
  const { targetId } = await browser.send('Target.createTarget', { url: 'about:blank', newWindow: true })
  return targetId
}

/** On a screen a window without tabs and address bar opens only from the command line. */
async function openAppWindow(browser: Chromium): Promise<string> {
  const address = `${EMPTY_PAGE}?${randomUUID()}`
  browser.again(`--app=${address}`)
  for (;;) {
    const { targetInfos } = await browser.send('Target.getTargets') // fails when the browser ends
    const target = targetInfos.find(({ url }) => url === address)
    if (target) return target.targetId
    await new Promise(resolve => setTimeout(resolve, 20))
  }
}
