import { agentText } from '../components/agent-text.ts'
import { isVisible } from '../components/visibility.ts'

const FORMS = ':is([popover], dialog, form)'
const ALERTS = `${FORMS} [role="alert"], [data-slot="toast"][data-type="error"]`
const BUSY = `${FORMS} button[aria-busy="true"]`

/** What has changed since in the page's dialogs and forms, and in its notices. */
export type Since = {
  /** Something that a button sends is under way. */
  readonly isBusy: () => boolean
  /** What went wrong, as the person reads it. */
  readonly alert: () => string | undefined
}

/** Forms tell the person why they couldn't be sent, and nobody else: whoever presses their button reads it there. */
export function watchAlerts(): Since {
  const earlier = new Set(shown(`${ALERTS}, ${BUSY}`))
  const news = (selector: string) => shown(selector).filter(element => !earlier.has(element))
  return {
    isBusy: () => news(BUSY).length > 0,
    alert: () =>
      news(ALERTS)
        .map(element => agentText(element))
        .find(Boolean),
  }
}

const shown = (selector: string) => [...document.querySelectorAll(selector)].filter(isVisible)
