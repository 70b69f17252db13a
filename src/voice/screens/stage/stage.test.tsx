import { expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { checkExamples } from '#design/testing/check-examples.tsx'
import { applyChange } from '#src/agent/following/page-view.ts'
import { createAgent } from '#src/agent/tools/create-agent.ts'
import { render } from '#src/lib/testing/render.tsx'
import { dmCallTarget } from '../../call/voice-target.ts'
import { callFallbackTitle, callStatus } from './call-texts.ts'
import { CallTileGrid } from './call-tiles.tsx'
import { CallControls } from './call-controls.tsx'
import { CallStage, ScreenShareList } from './call-stage.tsx'
import * as stageExamples from './stage.examples.tsx'

test('everybody can use it', () => checkExamples(stageExamples))

const toggle = vi.fn()
const control = { on: false, onToggle: toggle }
const controls = { mic: control, deafen: control, camera: control, share: control, onLeave: vi.fn() }

test('tiles share the stage by their number and its width', () => {
  const tiles = (count: number, width: number) => (
    <div style={{ display: 'flex', height: 600, width }}>
      <CallStage controls={controls}>
        <CallTileGrid>
          {Array.from({ length: count }, (_, index) => (
            <i key={index} />
          ))}
        </CallTileGrid>
      </CallStage>
    </div>
  )
  const { host, rerender } = render(null)
  const columns = (count: number, width: number) => {
    rerender(tiles(count, width))
    const grid = host.querySelector('i')?.parentElement
    return grid && getComputedStyle(grid).gridTemplateColumns.split(' ').length
  }
  const counts = [1, 2, 3, 4, 5]
  expect(counts.map(count => columns(count, 800))).toEqual([1, 2, 4, 2, 3])
  expect(counts.map(count => columns(count, 400))).toEqual([1, 1, 4, 2, 2])
})

test('what is locked or busy says why, and does nothing', async () => {
  render(
    <CallControls
      {...controls}
      mic={{ ...control, locked: 'Server muted' }}
      share={{ ...control, locked: 'Never', busy: 'Getting ready' }}
    />,
  )
  for (const name of ['Server muted', 'Getting ready']) {
    const button = page.getByRole('button', { name })
    await expect.element(button).toHaveAttribute('aria-disabled', 'true')
    await button.click({ force: true })
  }
  expect(toggle).not.toHaveBeenCalled()
  await page.getByRole('button', { name: 'Deafen' }).click()
  expect(toggle).toHaveBeenCalledOnce()
})

test('whom somebody follows changes none of their controls, and a bot turns on no camera alone', async () => {
  const onToggle = vi.fn()
  const own = { on: false, onToggle }
  render(<CallControls mic={own} deafen={own} camera={own} share={own} onLeave={onToggle} />)
  const deafened = { component: 'toggle', label: 'Deafen', key: 'pressed', value: true } as const
  expect(await applyChange(deafened, new AbortController().signal)).toBe(false)
  const steps = [{ ref: 'Turn on camera', action: 'setPressed', args: [true] }]
  const { error } = await createAgent().act({ steps })
  expect(error?.message).toContain('Needs a person: "Lets the others in the call see you".')
  expect(onToggle).not.toHaveBeenCalled()
})

test('without shared screens there is no list', () => {
  expect(render(<ScreenShareList shares={[]} onWatch={toggle} />).host.innerHTML).toBe('')
})

test('a call is called by what is known of it', () => {
  const lounge = { channelId: 'c', channelName: 'lounge', serverId: 's' }
  const titles = [dmCallTarget('d', 'Ana', true), lounge, null].map(callFallbackTitle)
  expect(titles).toEqual(['Ana', 'lounge', 'Call'])
  const ana = { id: 'a', name: 'Ana' }
  const waits = { reconnecting: false, calling: null, awaited: null }
  expect([
    callStatus({ ...waits, reconnecting: true, calling: ana }, true),
    callStatus({ ...waits, calling: ana }, true),
    callStatus({ ...waits, awaited: ana }, true),
    callStatus(waits, true),
    callStatus(waits, false),
  ]).toEqual(['Reconnecting…', 'Calling…', 'Connecting…', 'Poor connection', undefined])
})
