import '#design/sheets.css'
import type { ComponentProps } from 'react'
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { checkExamples } from '#design/testing/check-examples.tsx'
import { centerOf, mouse } from '#kit/behaviours/testing/pointer.ts'
import { render } from '#src/lib/testing/render.tsx'
import * as layoutExamples from './layout.examples.tsx'
import { ProjectHeader } from './project-header.tsx'
import { ProjectSplit } from './project-split.tsx'
import { defaultPanelLayout, ResizableGrip, ResizableGroup, ResizablePane } from './resizable-panes.tsx'
import { WaitingOnYouPill } from './waiting-on-you-pill.tsx'

beforeAll(() => page.viewport(1100, 500))
afterAll(() => page.viewport(414, 896))

test('everybody can use them in each of their states', () => checkExamples(layoutExamples))

const grip = page.getByRole('separator', { name: 'Resize the chat and the project' })
const split = (props: Partial<ComponentProps<typeof ProjectSplit>>) => (
  <div style={{ display: 'flex', height: 100, width: 1001 }}>
    <ProjectSplit chat="Chat" work="Work" {...props} />
  </div>
)

test('a chosen share is kept, unless it is the one before', async () => {
  const onShare = vi.fn()
  render(split({ onShare }))
  const shown = () => Number(grip.element().getAttribute('aria-valuenow'))
  const drag = async (pixels: number) => {
    const [x, y] = centerOf(grip.element())
    await mouse.down([x, y])
    await mouse.drag([x + pixels, y])
    await new Promise(requestAnimationFrame)
    await mouse.up([x + pixels, y])
  }
  await expect.poll(shown).toBe(48)
  await drag(-100)
  await expect.poll(shown).toBe(38)
  expect(onShare).toHaveBeenCalledExactlyOnceWith(expect.closeTo(38, 0))
  await drag(100)
  await expect.poll(shown).toBe(48)
  expect(onShare).toHaveBeenCalledOnce()
  await userEvent.dblClick(grip)
  expect(onShare).toHaveBeenLastCalledWith(48)
  await expect.poll(shown).toBe(48)
})

test.each([
  ['both sides', {}, ['Chat', 'Work'], undefined],
  ['the chat', { open: false }, ['Chat'], 'Chat'],
  ['the project', { focused: true }, ['Work'], 'Work'],
])('%s can show alone or together', (_, props, shown, expanded) => {
  const { host } = render(split(props))
  const panes = Array.from(host.querySelectorAll<HTMLElement>('[data-slot="resizable-panel"]'))
  expect(panes.filter(pane => pane.offsetWidth > 0).map(pane => pane.textContent)).toEqual(shown)
  expect(host.querySelector('[data-project-expanded]')?.textContent).toBe(expanded)
})

test('the split of somebody who is followed is taken over, no other', async () => {
  let following = false
  const isFollowing = () => following
  const { rerender } = render(split({ isFollowing }))
  const shown = () => Number(grip.element().getAttribute('aria-valuenow'))
  await expect.poll(shown).toBe(48)
  rerender(split({ isFollowing, share: 40 }))
  await expect.poll(shown).toBe(48)
  following = true
  rerender(split({ isFollowing, share: 35 }))
  await expect.poll(shown).toBe(35)
})

test('panes go back to the sizes that they began with', async () => {
  const { host } = render(
    <ResizableGroup defaultLayout={[]} style={{ width: 1000, height: 100 }}>
      <ResizablePane id="a" defaultSize="200px" />
      <ResizableGrip aria-label="First" style={{ width: 4 }} />
      <ResizablePane id="b" defaultSize={30} />
      <ResizableGrip aria-label="Second" />
      <ResizablePane id="c" collapsible minSize={10} />
    </ResizableGroup>,
  )
  const first = page.getByRole('separator', { name: 'First' })
  await expect.poll(() => first.element().getAttribute('aria-valuenow')).toBe('20')
  first.element().focus()
  await userEvent.keyboard('{ArrowRight}')
  await expect.poll(() => first.element().getAttribute('aria-valuenow')).not.toBe('20')
  await userEvent.dblClick(first)
  await expect.poll(() => first.element().getAttribute('aria-valuenow')).toBe('20')
  const group = host.querySelector('[data-orientation]')
  const panels = new Map([['a', { defaultSize: '25%' }]])
  expect(group && defaultPanelLayout({ defaultLayout: [], panels }, group)).toEqual([25, 37.5, 37.5])
})

test('the tabs lead to the views, also the open one', async () => {
  const onChange = vi.fn()
  const onAdd = vi.fn()
  const contents = { board: true, infrastructure: false, pullRequests: false, outputs: false }
  render(<ProjectHeader value="overview" onChange={onChange} contents={contents} added={[]} onAdd={onAdd} />)
  await userEvent.click(page.getByRole('tab', { name: 'Threads' }))
  await userEvent.click(page.getByRole('tab', { name: 'Board' }))
  expect(onChange.mock.calls).toEqual([['overview'], ['tickets']])
  await userEvent.click(page.getByRole('button', { name: 'Add a view' }))
  await userEvent.click(page.getByRole('menuitem', { name: 'Scheduled tasks' }))
  expect(onAdd).toHaveBeenCalledWith('scheduled')
})

test('one thread that waits is named as one', async () => {
  render(<WaitingOnYouPill waiting={1} onOpenThreads={() => {}} />)
  const pill = page.getByRole('button', { name: '1 thread is waiting on you. Open threads' })
  await expect.element(pill).toHaveTextContent('Waiting on you · 1')
})
