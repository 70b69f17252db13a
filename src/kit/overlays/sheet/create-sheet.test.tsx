import { afterEach, expect, test, vi } from 'vitest'
import { cdp, commands } from 'vitest/browser'
import { trackPointerDrag } from '#kit/behaviours/pointer-drag.ts'
import { centerOf, finger, mouse } from '#kit/behaviours/testing/pointer.ts'
import { render } from '#src/lib/testing/render.tsx'
import { createSheet, type Sheet } from './create-sheet.ts'
import type { SheetOptions } from './sheet-options.ts'

const sheets = new Set<Sheet>()
afterEach(async () => {
  for (const sheet of sheets) sheet.destroy()
  sheets.clear()
  vi.restoreAllMocks()
  await commands.media({ reducedMotion: null })
  await cdp().send('Emulation.setTouchEmulationEnabled', { enabled: false })
})

/** A white sheet of 600 px with text, a button and a long list. */
function show(options: Partial<SheetOptions> = {}, animate = false) {
  const { host: page } = render(
    <div>
      <article style={{ width: 300, height: 600, background: 'white' }}>
        <p>Text</p>
        <button>Button</button>
        <div
          role="slider"
          aria-valuenow={0}
          tabIndex={0}
          style={{ height: 200 }}
          onPointerDown={({ currentTarget, nativeEvent }) => trackPointerDrag(currentTarget, nativeEvent, {})}
        />
        <section style={{ height: 300, overflow: 'auto' }}>
          <div style={{ height: 1000 }} />
        </section>
      </article>
    </div>,
  )
  const find = (selector: string) => {
    const element = page.querySelector<HTMLElement>(selector)
    if (!element) throw new Error(`No ${selector}`)
    return element
  }
  const host = find('div')
  const element = find('article')
  const events: unknown[] = []
  const sheet = createSheet(element, {
    host,
    onSnap: (value, reason) => events.push(['snap', value, reason]),
    onRest: value => events.push(['rest', value]),
    onDismiss: () => events.push('dismiss'),
    onDismissAttempt: () => events.push('attempt'),
    ...options,
  })
  sheets.add(sheet)
  sheet.open(animate)
  return {
    sheet,
    host,
    element,
    events,
    find,
    /** How much of the sheet is seen. */
    extent: () => Math.round(innerHeight - element.getBoundingClientRect().top),
    variable: (name: string) => Number(getComputedStyle(element).getPropertyValue(name)),
  }
}

async function drag(pointer: typeof mouse | typeof finger, [x, y]: readonly [number, number], distance: number) {
  const move = 'drag' in pointer ? pointer.drag : pointer.move
  await pointer.down([x, y])
  for (let step = 1; step <= 10; step++) await move([x, y + (distance * step) / 10])
}

/** A pointer that is released in motion throws the sheet. */
const standStill = () => new Promise(resolve => setTimeout(resolve, 60))

test('a mouse drags a sheet by what isn’t a control', async () => {
  const { find, extent, element } = show()
  const onClick = vi.fn()
  find('p').addEventListener('click', onClick)
  await drag(mouse, centerOf(find('button')), 100)
  expect(extent()).toBe(600)
  await mouse.up([0, 0])
  await drag(mouse, centerOf(find('p')), 100)
  await expect.poll(extent).toBe(504)
  expect(getComputedStyle(element).userSelect).toBe('none')
  await standStill()
  await mouse.up(centerOf(find('p')))
  await expect.poll(extent).toBe(600)
  expect(onClick).not.toHaveBeenCalled()
})

test('a sheet that is caught on its way by the drag of a control goes on', async () => {
  const { sheet, find, extent, events } = show({
    snapPoints: () => [200, 600],
    physics: () => ({ response: 1.5 }),
    canMouseDrag: () => true,
  })
  const control = find('[role="slider"]')
  // The sheet moves on until the press arrives, which may be late: it must still meet the control.
  Object.assign(control.style, { position: 'absolute', inset: '0', height: 'auto' })
  sheet.snapTo(600, 'imperative')
  await expect.poll(extent).toBeGreaterThan(300)
  await drag(mouse, centerOf(control), 50)
  await expect.poll(() => events.at(-1)).toEqual(['rest', 600])
  expect(extent()).toBe(600)
  await mouse.up([0, 0])
})

test('a finger makes the sheet larger before it scrolls the list', async () => {
  await cdp().send('Emulation.setTouchEmulationEnabled', { enabled: true })
  const { find, extent, events, variable } = show({ snapPoints: () => [450, 'content'], driver: () => 'pointer' })
  const list = find('section')
  expect(variable('--drawer-expand')).toBe(0)
  await drag(finger, centerOf(list), -250)
  await expect.poll(() => list.scrollTop).toBeGreaterThan(50)
  expect(extent()).toBe(600)
  await finger.up()
  await expect.poll(() => variable('--drawer-expand')).toBe(1)
  expect(events.at(-1)).toEqual(['snap', 'content', 'swipe'])
})

test('the browser moves the sheet of a touch screen, and its list only at full size', async () => {
  await cdp().send('Emulation.setTouchEmulationEnabled', { enabled: true })
  const { sheet, host, element, find, extent, events } = show({ snapPoints: () => [450, 'content'] }, true)
  const list = find('section')
  expect(element.dataset.driver).toBe('scroll-snap')
  await expect.poll(() => events).toEqual([['rest', 450]])
  expect(extent()).toBe(450)
  expect(getComputedStyle(list).overflowY).toBe('hidden')
  await drag(finger, centerOf(list), -140)
  await finger.up()
  await expect
    .poll(() => events.slice(1))
    .toEqual([
      ['snap', 'content', 'swipe'],
      ['rest', 'content'],
    ])
  expect(extent()).toBe(600)
  expect(getComputedStyle(list).overflowY).toBe('auto')
  host.scrollTop = 0
  await expect.poll(() => events.at(-1)).toBe('dismiss')
  sheet.destroy()
  expect([host.getAttribute('style'), host.childElementCount, list.style.overflowY]).toEqual(['', 1, 'auto'])
})

test('a finger stops a sheet that is coming in, and lets it go on', async () => {
  // Slow enough that the finger comes in time.
  let response = 3
  const { find, extent, events } = show({ driver: () => 'scroll-snap', physics: () => ({ response }) }, true)
  await cdp().send('Emulation.setTouchEmulationEnabled', { enabled: true })
  await expect.poll(extent).toBeGreaterThan(100)
  await finger.down([200, innerHeight - 50])
  response = 0.3
  const caught = extent()
  await new Promise(resolve => setTimeout(resolve, 100))
  expect([extent(), caught < 600]).toEqual([caught, true])
  await finger.up()
  await expect.poll(() => events).toEqual([['rest', 'content']])
  expect(find('p').getBoundingClientRect().top).toBeLessThan(innerHeight - 500)
})

test.each([
  ['top', [0, -100]],
  ['start', [-100, 0]],
  ['right', [100, 0]],
] as const)('a sheet from the %s is dragged back there', async (side, [dx, dy]) => {
  const { element, find, events } = show({ side: () => side })
  const [x, y] = centerOf(find('p'))
  const { left, top } = element.getBoundingClientRect()
  await mouse.down([x, y])
  for (let step = 1; step <= 10; step++) await mouse.drag([x + (dx * step) / 10, y + (dy * step) / 10])
  const moved = () => {
    const box = element.getBoundingClientRect()
    return [Math.round(box.left - left), Math.round(box.top - top)]
  }
  await expect.poll(moved).toEqual([dx * 0.96, dy * 0.96])
  await standStill()
  await mouse.up([x + dx, y + dy])
  await expect.poll(moved).toEqual([0, 0])
  expect(events.at(-1)).toEqual(['rest', 'content'])
})

test.each(['pointer', 'scroll-snap'] as const)('with little motion a sheet fades in its place (%s)', async driver => {
  await commands.media({ reducedMotion: 'reduce' })
  const { sheet, element, extent, events } = show({ driver: () => driver }, true)
  const opacity = () => Number(getComputedStyle(element).opacity)
  expect([extent(), opacity()]).toEqual([600, 0])
  await expect.poll(() => events.at(-1)).toEqual(['rest', 'content'])
  expect(opacity()).toBe(1)
  sheet.close()
  const leaving = element.getAnimations()
  for (const animation of leaving) {
    animation.pause()
    animation.currentTime = 75
  }
  expect([extent(), opacity() < 1]).toEqual([600, true])
  for (const animation of leaving) animation.play()
  await expect.poll(() => events.at(-1)).toEqual(['rest', null])
  expect(extent() < 0 || opacity() === 0).toBe(true)
})

test('a browser without easings of our own moves the sheet all the same', async () => {
  vi.spyOn(CSS, 'supports').mockReturnValue(false)
  const { events, extent, variable } = show({}, true)
  await expect.poll(extent).toBeGreaterThan(100)
  await expect.poll(() => events.at(-1)).toEqual(['rest', 'content'])
  expect([extent(), variable('--drawer-progress')]).toEqual([600, 1])
})

test('a sheet stays at its snap point, or at its full size, when its content grows', async () => {
  let value: number | string = 300
  const { sheet, element, extent } = show({ snapPoints: () => [300, 'content'], snapPoint: () => value })
  element.style.height = '700px'
  await expect.poll(() => sheet.snapPoints().at(-1)?.extent).toBe(700)
  expect(extent()).toBe(300)
  value = 'content'
  sheet.snapTo(value, 'imperative')
  await expect.poll(extent).toBe(700)
  element.style.height = '400px'
  await expect.poll(extent).toBe(400)
})

test('an element beside the sheet moves with it', async () => {
  const element = document.body.appendChild(document.createElement('aside'))
  const keyframes = [{ borderRadius: '10px' }, { borderRadius: '0px' }]
  const outlets = [{ element, keyframes }]
  const { sheet } = show({ snapPoints: () => [200, 600], outlets: () => outlets })
  const look = () => [element.style.borderRadius, getComputedStyle(element).getPropertyValue('--drawer-expand')]
  expect(look()).toEqual(['10px', '0'])
  sheet.snapTo(600, 'imperative')
  await expect.poll(look).toEqual(['0px', '1'])
  element.remove()
})

test('the page stays usable and bright up to a snap point', () => {
  const { sheet, host, variable } = show({
    snapPoints: () => [200, 400, 600],
    snapPoint: () => 400,
    modalAbove: () => 400,
    driver: () => 'scroll-snap',
  })
  expect([host.style.pointerEvents, variable('--drawer-dim'), variable('--drawer-progress')]).toEqual([
    'none',
    0,
    0.6667,
  ])
  expect([200, 400, 600].map(value => sheet.isInteractiveAt(value))).toEqual([true, true, false])
})

test('the colour of the browser’s frame darkens with the page', async () => {
  const meta = document.head.appendChild(document.createElement('meta'))
  meta.name = 'theme-color'
  meta.content = 'white'
  const { sheet } = show({ themeColor: () => true })
  expect(meta.content).toBe('rgb(204 204 204)')
  sheet.close()
  await expect.poll(() => meta.content).toBe('white')
  sheet.destroy()
  meta.remove()
})
