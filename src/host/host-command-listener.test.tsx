import type { ReactNode } from 'react'
import { RouterContextProvider } from '@tanstack/react-router'
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { routerAt } from '#src/navigation/testing/router-at.ts'
import { render } from '#src/lib/testing/render.tsx'
import { fakeHost } from './testing/fake-host.ts'
import { ActivityReporter } from './activity-reporter.tsx'
import { isSearching } from './arrival.ts'
import { hostAdapter } from './host-adapter.ts'
import { HostCommandListener } from './host-command-listener.tsx'
import { commands } from './host-commands.ts'
import { registerHost } from './host.ts'
import { VoiceStateReporter, type VoiceControls } from './voice-state-reporter.tsx'

const router = routerAt('/')
const Routed = ({ children }: { readonly children: ReactNode }) => (
  <RouterContextProvider router={router}>{children}</RouterContextProvider>
)

test('menu items press keys where the focus is, and links lead the page', async () => {
  const { asked } = fakeHost()
  registerHost(hostAdapter)
  const { host } = render(
    <Routed>
      <HostCommandListener />
      <input />
    </Routed>,
  )
  const pressed = vi.fn((event: KeyboardEvent) => event.preventDefault())
  host.addEventListener('keydown', pressed)
  host.querySelector('input')?.focus()
  commands.tell({ type: 'key', key: 'k', mod: true })
  expect(isSearching()).toBe(true)
  commands.tell({ type: 'key', key: 'ArrowUp', alt: true, shift: true })
  expect(pressed.mock.calls).toMatchObject([
    [{ key: 'k', ctrlKey: true, metaKey: false, altKey: false, defaultPrevented: true }],
    [{ key: 'ArrowUp', ctrlKey: false, altKey: true, shiftKey: true }],
  ])

  commands.setLink('/channels/s/c?message=m')
  await expect.poll(() => asked('shell.setPath').at(-1)).toBe('/channels/s/c')
  const path = '/channels/s/c?message=m'
  expect([router.state.location.href, asked('shell.opened')]).toEqual([path, [path]])
})

test('a link that comes while somebody is typing waits until they look up, and then only the newest counts', async () => {
  const { asked } = fakeHost()
  registerHost(hostAdapter)
  render(
    <Routed>
      <HostCommandListener />
      <input />
    </Routed>,
  )
  await userEvent.type(page.getByRole('textbox'), 'Half a ')
  commands.setLink('/channels/s/c2')
  await userEvent.keyboard('sentence')
  expect(router.state.location.href).not.toBe('/channels/s/c2')
  commands.setLink('/channels/s/c3')
  await expect.poll(() => router.state.location.href).toBe('/channels/s/c3')
  expect(asked('shell.opened')).toEqual(['/channels/s/c3'])
})

test('a search for which the page was late leads nobody to a field', () => {
  fakeHost()
  registerHost(hostAdapter)
  render(
    <Routed>
      <HostCommandListener />
    </Routed>,
  )
  commands.tell({ type: 'searching' })
  expect(isSearching()).toBe(true)
})

test('the menu takes back what was typed, and brings it again', async () => {
  fakeHost()
  registerHost(hostAdapter)
  const { host } = render(
    <Routed>
      <HostCommandListener />
      <input />
      <div contentEditable />
    </Routed>,
  )
  const [field, editor] = [host.querySelector('input'), host.querySelector('div')]
  field?.focus()
  await userEvent.keyboard('a')
  commands.tell({ type: 'undo' })
  expect(field?.value).toBe('')
  commands.tell({ type: 'redo' })
  expect(field?.value).toBe('a')

  const travelled = vi.fn((event: KeyboardEvent) => event.preventDefault())
  editor?.addEventListener('keydown', travelled)
  editor?.focus()
  commands.tell({ type: 'redo' })
  expect(travelled.mock.calls).toMatchObject([[{ key: 'z', ctrlKey: true, shiftKey: true }]])
})

test('the desktop hears of the call only what changed, and steers it', () => {
  const { asked } = fakeHost()
  registerHost(hostAdapter)
  const audio = new Set<() => void>()
  const self = {
    audioEnabled: true,
    on: (_: 'audioUpdate', listener: () => void) => void audio.add(listener),
    removeListener: (_: 'audioUpdate', listener: () => void) => void audio.delete(listener),
  }
  const voice = {
    connected: true,
    target: { channelName: 'lounge' },
    deafened: false,
    meeting: { self },
    toggleMute() {
      self.audioEnabled = !self.audioEnabled
      for (const listener of audio) listener()
    },
    toggleDeafen: vi.fn(),
    toggleCamera: vi.fn(),
    leave: vi.fn(),
    hold: vi.fn(),
  } satisfies VoiceControls
  const { unmount } = render(
    <Routed>
      <HostCommandListener />
      <VoiceStateReporter voice={voice} />
    </Routed>,
  )
  commands.tell({ type: 'toggle-mute' })
  for (const listener of audio) listener()
  commands.tell({ type: 'push-to-talk', down: true })
  expect(voice.hold).toHaveBeenCalledWith('push-to-talk', true)
  const lounge = { channel: 'lounge', muted: false, deafened: false }
  expect(asked('shell.setVoice').slice(-2)).toEqual([lounge, { ...lounge, muted: true }])

  unmount()
  commands.tell({ type: 'toggle-mute' })
  expect([asked('shell.setVoice').at(-1), audio.size, self.audioEnabled]).toEqual([null, 0, false])
})

test('a stay lasts from room to room of one server', () => {
  vi.useFakeTimers({ toFake: ['Date'], now: 1 })
  const { asked } = fakeHost()
  registerHost(hostAdapter)
  const lounge = { kind: 'text', server: 'Garden', channel: 'lounge' } as const
  const { rerender, unmount } = render(<ActivityReporter place={lounge} />)
  vi.setSystemTime(2)
  rerender(<ActivityReporter place={{ ...lounge, channel: 'plants' }} />)
  rerender(<ActivityReporter place={{ ...lounge, channel: 'plants' }} />)
  rerender(<ActivityReporter place={{ kind: 'dm' }} />)
  unmount()
  vi.useRealTimers()
  expect(asked('shell.setActivity').slice(-4)).toEqual([
    { ...lounge, since: 1 },
    { ...lounge, channel: 'plants', since: 1 },
    { kind: 'dm', since: 2 },
    null,
  ])
})
