import { StrictMode, type ReactNode } from 'react'
import { createRoot, type Root } from 'react-dom/client'
import { flushSync } from 'react-dom'
import { afterEach } from 'vitest'

const mounted = new Set<{ root: Root; host: HTMLElement }>()

afterEach(() => {
  for (const { root, host } of mounted) {
    root.unmount()
    host.remove()
  }
  mounted.clear()
})

/** Mounts into the test's page; everything is taken down when the test ends. */
export function render(element: ReactNode) {
  const host = document.body.appendChild(document.createElement('div'))
  const root = createRoot(host)
  const shown = { root, host }
  mounted.add(shown)
  const show = (next: ReactNode) => flushSync(() => root.render(<StrictMode>{next}</StrictMode>))
  const unmount = () => {
    root.unmount()
    host.remove()
    mounted.delete(shown)
  }
  show(element)
  return { host, rerender: show, unmount }
}
