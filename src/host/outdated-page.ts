import { defaultToaster } from '#kit/overlays/toast/toaster.ts'
import { fetchInSession } from '#src/lib/session-scope.ts'

/** Once the backend has newer pages, the parts that an open one loads late are gone. */
export function watchOutdatedPage(): void {
  window.addEventListener('vite:preloadError', () => void offerReload())
}

async function offerReload() {
  const answer = await fetchInSession(location.href, { cache: 'no-store' }).catch(() => undefined)
  if (!answer?.ok) return // without a connection all of the page would be gone
  defaultToaster.warning({
    id: 'outdated-page',
    title: 'This page is out of date.',
    description: 'Reload it to see everything. Your messages are safe.',
    action: { label: 'Reload', onAction: () => location.reload() },
    duration: Infinity,
  })
}
