import { useRef } from 'react'
import { expect, test } from 'vitest'
import { userEvent } from 'vitest/browser'
import { shortcutRegistry } from '#kit/behaviours/shortcut-registry.ts'
import { render } from '#src/lib/testing/render.tsx'
import { useShortcut } from './use-shortcut.ts'

test('a shortcut calls the newest handler, under the newest condition, while its component is shown', async () => {
  const fired: string[] = []
  const Page = ({ name, enabled }: { name: string; enabled: boolean }) => {
    const layer = useRef<HTMLDivElement>(null)
    useShortcut('k', () => fired.push(name), { when: () => enabled, layer })
    return <div ref={layer} />
  }
  const { rerender, unmount } = render(<Page name="first" enabled />)
  rerender(<Page name="second" enabled />)
  await userEvent.keyboard('k')
  rerender(<Page name="third" enabled={false} />)
  await userEvent.keyboard('k')
  unmount()
  await userEvent.keyboard('k')
  expect(fired).toEqual(['second'])
})

test('a page can list the shortcuts while it renders', () => {
  const Search = () => {
    const layer = useRef<HTMLDivElement>(null)
    useShortcut('k', () => {}, { when: () => true, layer, description: 'Search' })
    return <div ref={layer} />
  }
  const Help = () => shortcutRegistry.list().map(({ description }) => description)
  const Page = ({ asks = false }) => [<Search key="search" />, asks && <Help key="help" />]
  const { host, rerender } = render(<Page />)
  rerender(<Page asks />)
  expect(host.textContent).toBe('Search')
})
