import { expect, test } from 'vitest'
import { userEvent } from 'vitest/browser'
import type { ComponentProps } from 'react'
import { centerOf, mouse } from '#kit/behaviours/testing/pointer.ts'
import { createController } from '#kit/core/declaring/controller.ts'
import { render } from '#src/lib/testing/render.tsx'
import { turnWheel, untilResting } from '../testing/wheel.ts'
import {
  ScrollAreaContent,
  ScrollAreaRoot,
  ScrollAreaScrollbar,
  ScrollAreaThumb,
  ScrollAreaViewport,
} from './scroll-area-parts.tsx'
import type { ScrollAreaApi } from './scroll-area.ts'

type Props = ComponentProps<typeof ScrollAreaRoot> & { readonly length?: number; readonly width?: number | string }

/** 200 px of a content that is as long as told, with scrollbars of 10 px. */
function Area({ length = 1000, width = '100%', ...props }: Props) {
  return (
    <ScrollAreaRoot {...props} style={{ width: 200, height: 200 }}>
      <ScrollAreaViewport style={{ height: '100%' }}>
        <ScrollAreaContent>
          <div style={{ height: length, width }}>Text</div>
        </ScrollAreaContent>
      </ScrollAreaViewport>
      <ScrollAreaScrollbar style={{ width: 10 }}>
        <ScrollAreaThumb />
      </ScrollAreaScrollbar>
      <ScrollAreaScrollbar orientation="horizontal" style={{ height: 10 }}>
        <ScrollAreaThumb style={{ height: '100%' }} />
      </ScrollAreaScrollbar>
    </ScrollAreaRoot>
  )
}

async function show(props: Props = {}) {
  const controller = createController<ScrollAreaApi>()
  const view = render(<Area {...props} controller={controller} />)
  const part = (name: string, orientation = '') => {
    const selector = `[data-slot="scroll-area${name}"]${orientation && `[data-orientation="${orientation}"]`}`
    const element = view.host.querySelector<HTMLElement>(selector)
    if (!element) throw new Error(`There is no ${name}.`)
    return element
  }
  const viewport = part('-viewport')
  await expect.poll(() => viewport.hasAttribute('tabindex')).toBe(true)
  await untilResting(viewport)
  const resize = async (length: number) => {
    view.rerender(<Area {...props} controller={controller} length={length} />)
    await untilResting(viewport)
  }
  const [root, thumb, bar] = [part(''), part('-thumb', 'vertical'), part('-scrollbar', 'vertical')]
  return { controller, root, viewport, thumb, bar, part, resize, rerender: view.rerender }
}
const offScreen = [600, 500] as const

test('the parts show how far the content is scrolled', async () => {
  const { root, viewport, thumb, bar, part } = await show({ width: 400, type: 'always' })
  viewport.scrollTo(50, 200)
  await expect.poll(() => root.style.getPropertyValue('--scroll-area-progress-y')).toBe('0.25')
  const value = (name: string, element = root) => element.style.getPropertyValue(`--scroll-area-${name}`)
  expect([value('overflow-y-start'), value('overflow-y-end'), value('progress-x')]).toEqual(['200px', '600px', '0.25'])
  expect([value('corner-width'), value('corner-height')]).toEqual(['10px', '10px'])
  // The corner takes its part of the track, which is 190 px long.
  expect([thumb.offsetHeight, value('thumb-offset', bar)]).toEqual([38, '38px'])
  expect(part('-thumb', 'horizontal').offsetWidth).toBe(95)
  expect(root).toHaveAttribute('data-scrolling')
  await expect.poll(() => root.hasAttribute('data-scrolling')).toBe(false)
})

test('content that fits needs no scrollbar and no tab stop', async () => {
  const { viewport, bar, resize } = await show({ length: 100 })
  expect([getComputedStyle(bar).display, viewport.tabIndex]).toEqual(['none', -1])
  await resize(500)
  expect([getComputedStyle(bar).display, viewport.tabIndex]).toEqual(['block', 0])
})

test.each([
  { type: 'hover', whenHovered: true, atRest: false },
  { type: 'scroll', whenHovered: false, atRest: false },
  { type: 'auto', whenHovered: true, atRest: true },
] as const)('$type shows the scrollbars while there is a reason', async ({ type, whenHovered, atRest }) => {
  await mouse.move(offScreen)
  const { root, bar, viewport } = await show({ type, scrollHideDelay: 30 })
  const isVisible = () => bar.hasAttribute('data-visible')
  await expect.poll(isVisible).toBe(atRest)
  await mouse.move(centerOf(root))
  await expect.poll(() => root.hasAttribute('data-hovering')).toBe(true)
  expect(isVisible()).toBe(whenHovered)
  await mouse.move(offScreen)
  await expect.poll(isVisible).toBe(atRest)
  viewport.scrollTop = 100
  await expect.poll(isVisible).toBe(true)
  await expect.poll(isVisible).toBe(atRest)
})

test('a thumb can be dragged, and Escape brings the content back', async () => {
  const { thumb, viewport, bar } = await show({ type: 'always' })
  viewport.style.scrollSnapType = 'y mandatory'
  const [x, y] = centerOf(thumb)
  await mouse.down([x, y])
  await mouse.drag([x, y + 40])
  // The thumb has 160 px for the 800 that can be scrolled.
  await expect.poll(() => viewport.scrollTop).toBe(200)
  expect([bar.hasAttribute('data-dragging'), viewport.style.scrollSnapType]).toEqual([true, 'none'])
  await userEvent.keyboard('{Escape}')
  await mouse.up([x, y + 40])
  expect([viewport.scrollTop, bar.hasAttribute('data-dragging')]).toEqual([0, false])
  expect(viewport.style.scrollSnapType).toBe('y mandatory')
})

test('a held press on the track pages until the thumb is there', async () => {
  const { bar, viewport } = await show({ type: 'always' })
  const { left, top } = bar.getBoundingClientRect()
  const point = [left + 5, top + 100] as const
  await mouse.down(point)
  expect(viewport.scrollTop).toBe(175)
  await expect.poll(() => viewport.scrollTop).toBe(350)
  await new Promise(resolve => setTimeout(resolve, 200))
  await mouse.up(point)
  expect(viewport.scrollTop).toBe(350)
})

test('with Alt the thumb comes to the pointer and follows it', async () => {
  const { bar, viewport } = await show({ type: 'always' })
  const { left, top } = bar.getBoundingClientRect()
  bar.addEventListener('pointerdown', event => Object.defineProperty(event, 'altKey', { value: true }), {
    capture: true,
  })
  await mouse.down([left + 5, top + 100])
  expect(viewport.scrollTop).toBe(400)
  await mouse.drag([left + 5, top + 120])
  await expect.poll(() => viewport.scrollTop).toBe(500)
  await mouse.up([left + 5, top + 120])
})

test('from right to left, the horizontal thumb starts at the right', async () => {
  const { part, viewport } = await show({ type: 'always', length: 100, width: 400, dir: 'rtl' })
  const thumb = part('-thumb', 'horizontal')
  const [x, y] = centerOf(thumb)
  await mouse.down([x, y])
  await mouse.drag([x - 50, y])
  await expect.poll(() => viewport.scrollLeft).toBe(-100)
  await mouse.up([x - 50, y])
  await expect.poll(() => Math.round(centerOf(thumb)[0])).toBe(Math.round(x - 50))
})

const distanceToEnd = ({ scrollHeight, clientHeight, scrollTop }: Element) => scrollHeight - clientHeight - scrollTop

test('the end is held while content grows, unless text is being selected or the person leaves', async () => {
  const { root, viewport, resize } = await show({ stickToEnd: true })
  expect(distanceToEnd(viewport)).toBe(0)
  await mouse.down(centerOf(viewport))
  await resize(1200)
  expect(distanceToEnd(viewport)).toBe(200)
  await mouse.up(centerOf(viewport))
  expect(distanceToEnd(viewport)).toBe(0)

  await turnWheel(viewport, -50)
  await untilResting(viewport)
  await resize(1300)
  expect([distanceToEnd(viewport), root.hasAttribute('data-sticking')]).toEqual([150, false])
  await turnWheel(viewport, 500)
  await untilResting(viewport)
  await resize(1400)
  expect([distanceToEnd(viewport), root.hasAttribute('data-sticking')]).toEqual([0, true])
})

test('the way to the end follows content that grows meanwhile', async () => {
  const { controller, viewport, resize } = await show()
  expect([controller.isAtStart(), controller.isAtEnd()]).toEqual([true, false])
  controller.scrollToEnd()
  await new Promise(requestAnimationFrame)
  expect(distanceToEnd(viewport)).toBeGreaterThan(100)
  await resize(1500)
  await expect.poll(() => distanceToEnd(viewport)).toBe(0)
  controller.scrollToStart({ behavior: 'instant' })
  expect([viewport.scrollTop, controller.isSticking()]).toEqual([0, false])
})
