import '#design/sheets.css'
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { MwMenuContent } from '#design/menus/menu.tsx'
import { checkExamples } from '#design/testing/check-examples.tsx'
import { MenuTrigger } from '#kit/menus/menu/menu-parts.tsx'
import { MenuRoot } from '#kit/menus/menu/menu-root.tsx'
import { sampleChannel } from '#modules/testing/sample-rows.ts'
import { renderWith } from '#src/backend/modules/testing/render-with.tsx'
import { fakeBackend } from '#src/records/testing/fake-backend.ts'
import * as menuExamples from './notification-menu.examples.tsx'
import { NotificationMenu } from './notification-menu.tsx'
import { useNotifyPrefs } from './use-notify-prefs.ts'

vi.mock(import('#src/backend/backend.ts'), async original => ({ ...(await original()), currentProfileId: () => 'me' }))

test('everybody can use it in each of its states', () => checkExamples(menuExamples))

test('a channel is muted, heard again and given a level of its own; a server is marked read', async () => {
  const at = '2026-11-27T12:05:00.000Z'
  const muted: Record<string, string> = { s2: at }
  const backend = fakeBackend({
    'account.getNotifyPrefs': () => ({ muted, levels: { s1: 'mentions' }, prefs: [] }),
    'account.setNotifyPref': ({ target, muteMinutes }) => {
      if (muteMinutes === null) muted[String(target)] = '9999-12-31T00:00:00.000Z'
      return { userId: 'me', target, level: 'all', mutedForever: true, updatedAt: at }
    },
    'channel.list': () => ({
      items: [sampleChannel('c1', { archived: true }), sampleChannel('v1', { kind: 'voice' })],
    }),
    'readState.mine': () => ({ items: [] }),
    'readState.markRead': ({ placeId }) => ({ userId: 'me', placeId, readThrough: at }),
  })
  let prefs: ReturnType<typeof useNotifyPrefs> | undefined
  function Menu() {
    prefs = useNotifyPrefs()
    return (
      <MenuRoot>
        <MenuTrigger>Menu</MenuTrigger>
        <MwMenuContent>
          <NotificationMenu id="c1" what="channel" prefs={prefs} parent="s1" room="s1" />
        </MwMenuContent>
      </MenuRoot>
    )
  }
  renderWith(backend, <Menu />)
  const open = async (item: string) => {
    await userEvent.click(page.getByRole('button', { name: 'Menu' }))
    await userEvent.click(page.getByRole('menuitem', { name: item }))
  }
  const sent = (name: string) =>
    backend.called().flatMap((called, index) => (called === name ? [backend.inputs()[index]] : []))

  await expect.poll(() => prefs?.level('c1', 's1')).toBe('mentions')
  expect([prefs?.muted('s2'), prefs?.muted(undefined)]).toEqual([false, false])

  await open('Notifications')
  await expect.element(page.getByRole('menuitemradio', { name: 'Only @mentions' })).toBeChecked()
  await userEvent.click(page.getByRole('menuitem', { name: 'Mute until I turn it back on' }))
  await expect.poll(() => prefs?.muted('c1')).toBe(true)
  await open('Notifications')
  await userEvent.click(page.getByRole('menuitem', { name: 'Unmute channel Muted until you turn it back on' }))
  expect(sent('account.setNotifyPref')).toMatchObject([{ target: 'c1', muteMinutes: null }, { muteMinutes: 0 }])

  await open('Mark as read')
  await expect.poll(() => sent('readState.markRead')).toMatchObject([{ placeId: 'channel:c1' }])
})
