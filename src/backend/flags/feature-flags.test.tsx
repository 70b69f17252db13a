import { beforeEach, expect, test, vi } from 'vitest'
import { render } from '#src/lib/testing/render.tsx'
import { FlagCatalogue } from './flag-catalogue.ts'
import { OVERRIDES_KEY } from './flag-overrides.ts'

// The page reads what is stored when it starts.
localStorage.setItem(OVERRIDES_KEY, '{"changes":true,"other":true,"infrastructure":"yes"}')
const { useFeatureFlags } = await import('./feature-flags.ts')

/** What the backend says: which flags are on, or that it doesn't answer. */
let answer: { on: readonly string[]; environment?: string } | 'down'
const asked = vi.fn()

beforeEach(() => {
  vi.stubEnv('DEV', false)
  vi.stubGlobal('fetch', async (url: string) => {
    asked(url)
    if (answer === 'down') throw new TypeError('Failed to fetch')
    const { on, environment } = answer
    return Response.json({ flags: FlagCatalogue.map(flag => ({ ...flag, value: on.includes(flag.key) })), environment })
  })
  return () => {
    vi.unstubAllEnvs()
    vi.unstubAllGlobals()
  }
})

async function openScreen() {
  let flags: ReturnType<typeof useFeatureFlags> | undefined
  function Screen({ serverId = 's 1' }: { readonly serverId?: string }) {
    const current = useFeatureFlags({ serverId })
    flags = current
    return Object.entries(current.enabled)
      .filter(([, on]) => on)
      .map(([key]) => key)
      .join()
  }
  const { host, rerender } = render(<Screen />)
  await expect.poll(() => flags?.loading).toBe(false)
  const goTo = (serverId: string) => rerender(<Screen serverId={serverId} />)
  return { shown: () => host.textContent, flags: () => flags, goTo }
}

test('features stay on while the backend can’t be asked, and off until it was', async () => {
  answer = 'down'
  const { shown, flags } = await openScreen()
  expect([shown(), flags()?.isDev, globalThis.__ZUL_DEVTOOLS__]).toEqual(['', false, undefined])
  expect(asked).toHaveBeenCalledWith(expect.stringMatching(/\/api\/flags\?serverId=s\+1$/))

  answer = { on: ['health'] }
  window.dispatchEvent(new Event('focus'))
  await expect.poll(shown).toBe('health')
  answer = 'down'
  await flags()?.refresh()
  expect([shown(), (await openScreen()).shown()]).toEqual(['health', ''])
  answer = { on: [] }
  window.dispatchEvent(new Event('online'))
  await expect.poll(shown).toBe('')
})

test('what holds for one server isn’t taken for known of the next', async () => {
  answer = { on: [] }
  const { flags, shown, goTo } = await openScreen()
  expect(flags()?.known).toBe(true)
  answer = { on: ['changes'] }
  goTo('s2')
  expect([flags()?.known, shown()]).toEqual([false, ''])
  await expect.poll(() => [flags()?.known, shown()]).toEqual([true, 'changes'])
})

test('a developer’s overrides count in development only', async () => {
  answer = { on: ['health'], environment: 'development' }
  const { shown, flags } = await openScreen()
  await expect.poll(() => [shown(), globalThis.__ZUL_DEVTOOLS__ !== undefined]).toEqual(['changes,health', true])
  globalThis.__ZUL_DEVTOOLS__?.setFlags({ health: false, changes: null })
  await expect.poll(shown).toBe('')
  expect(localStorage.getItem(OVERRIDES_KEY)).toBe('{"health":false}')

  // Another window of the page.
  localStorage.setItem(OVERRIDES_KEY, '{"infrastructure":true}')
  window.dispatchEvent(new StorageEvent('storage', { key: OVERRIDES_KEY }))
  await expect.poll(shown).toBe('health,infrastructure')
  window.dispatchEvent(new KeyboardEvent('keydown', { key: 'D', ctrlKey: true, shiftKey: true }))
  await expect.poll(() => flags()?.devToolsOpen).toBe(true)

  answer = { on: ['health'] }
  await flags()?.refresh()
  await expect.poll(() => [shown(), globalThis.__ZUL_DEVTOOLS__]).toEqual(['health', undefined])
  flags()?.setOverride('health', false)
  expect([flags()?.devToolsOpen, flags()?.overrideCount, localStorage.getItem(OVERRIDES_KEY)]).toEqual([
    false,
    0,
    '{"infrastructure":true}',
  ])
})
