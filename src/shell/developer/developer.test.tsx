import '#design/sheets.css'
import { RouterContextProvider } from '@tanstack/react-router'
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { RpcError } from '#frontend/live/rpc-error.ts'
import { sampleBot } from '#modules/testing/sample-rows.ts'
import { inspect } from '#src/backend/flags/dev-flags.ts'
import { FlagCatalogue } from '#src/backend/flags/flag-catalogue.ts'
import { mergeFlags } from '#src/backend/flags/flag-overrides.ts'
import { render } from '#src/lib/testing/render.tsx'
import { routerAt } from '#src/navigation/testing/router-at.ts'
import { fakeBackend } from '#src/records/testing/fake-backend.ts'
import { readActivity } from './agent-activity.ts'
import { DevToolsDialog } from './dev-tools-dialog.tsx'

test('flags are found by all that is said of them, and are switched for this computer', async () => {
  const [onToggle, onResetFlag] = [vi.fn(), vi.fn()]
  render(
    <RouterContextProvider router={routerAt('/channels/s1?settings=profile')}>
      <DevToolsDialog
        open
        onOpenChange={vi.fn()}
        flags={mergeFlags(FlagCatalogue, { health: true })}
        overrideCount={1}
        loading={false}
        onToggle={onToggle}
        onResetFlag={onResetFlag}
        onResetAll={vi.fn()}
        onRefresh={async () => {}}
        shareUrl={() => ''}
        inspect={inspect}
      />
    </RouterContextProvider>,
  )
  const shown = () => Array.from(document.querySelectorAll('[role=switch]'), flag => flag.getAttribute('aria-label'))
  await expect.element(page.getByText('1 overridden')).toBeVisible()
  const filter = page.getByRole('textbox', { name: 'Filter feature flags' })
  await userEvent.fill(filter, '  ')
  expect(shown()).toHaveLength(3)
  await userEvent.fill(filter, 'topology')
  await expect.poll(shown).toEqual(['Toggle Infrastructure'])
  await userEvent.click(page.getByRole('switch'))
  await expect.poll(() => onToggle.mock.calls).toEqual([['infrastructure', true]])
  await userEvent.fill(filter, 'health')
  await userEvent.click(page.getByRole('button', { name: 'Reset', exact: true }))
  await expect.poll(() => onResetFlag.mock.calls).toEqual([['health']])
  await userEvent.fill(filter, 'nothing')
  await expect.element(page.getByText('No flags match “nothing”.')).toBeVisible()
})

test('the activity has the latest decisions of all places that can be read, each place once', async () => {
  const asked: unknown[] = []
  const decision = (placeId: unknown, at: string) => ({
    id: at,
    botId: 'b1',
    placeId,
    messageId: 'm1',
    at,
    why: 'message',
    model: 'maker/model',
    bots: [],
  })
  const bots = [
    sampleBot('b1', { placeId: 'channel:a', alsoIn: ['channel:b'] }),
    sampleBot('b2', { placeId: 'channel:b', alsoIn: ['channel:c'], paused: true }),
  ]
  const { client } = fakeBackend({
    'bot.list': () => ({ items: bots }),
    'bot.listDecisions': ({ placeId }) => {
      asked.push(placeId)
      if (placeId === 'channel:c') throw new RpcError('NOT_ALLOWED', 'Not yours', 403)
      return [decision(placeId, placeId === 'channel:a' ? '2026-01-01T00:00:00.000Z' : '2026-01-02T00:00:00.000Z')]
    },
  })
  const activity = await readActivity(client)
  expect(asked).toEqual(['channel:a', 'channel:b', 'channel:c'])
  expect(activity.decisions.map(({ where }) => where)).toEqual(['channel:b', 'channel:a'])
  expect(activity.bots.map(({ ready }) => ready)).toEqual([true, false])
})
