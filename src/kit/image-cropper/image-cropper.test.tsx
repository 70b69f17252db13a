import type { ComponentProps } from 'react'
import { beforeEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { createController } from '#kit/core/declaring/controller.ts'
import { render } from '#src/lib/testing/render.tsx'
import type { GivenCrop } from './crop-geometry.ts'
import type { ImageCropperApi } from './image-cropper-api.ts'
import {
  ImageCropperFlip,
  ImageCropperHandle,
  ImageCropperImage,
  ImageCropperRoot,
  ImageCropperRotate,
  ImageCropperSelection,
  ImageCropperViewport,
  ImageCropperZoom,
} from './image-cropper-parts.tsx'

/** 1000 by 500 pixels; the label makes it another picture. */
const picture = (label = '') =>
  `data:image/svg+xml,${encodeURIComponent(`<svg xmlns="http://www.w3.org/2000/svg" width="1000" height="500" id="${label}"/>`)}`

/** What the cropper reports, with the reasons; a commit in capital letters. */
const reports: string[] = []
let crop: readonly number[] = []
const note = ({ x, y, width, height }: GivenCrop, reason: string) => {
  crop = [x, y, width, height]
  reports.push(reason)
}
beforeEach(() => {
  reports.length = 0
  crop = []
})

/** Half a pixel of the screen for each of the picture. */
const Cropper = (props: ComponentProps<typeof ImageCropperRoot>) => (
  <ImageCropperRoot
    src={picture()}
    onCropChange={(next, { reason }) => next && note(next, reason)}
    onCropCommit={(next, { reason }) => next && note(next, reason.toUpperCase())}
    {...props}
  >
    {({ error }) => (
      <>
        <ImageCropperViewport style={{ width: 500, height: 250 }} data-testid="viewport">
          <ImageCropperImage alt="" />
          <ImageCropperSelection>
            <ImageCropperHandle position="se" style={{ width: 10, height: 10 }} />
          </ImageCropperSelection>
          <ImageCropperHandle position="n" />
        </ImageCropperViewport>
        <ImageCropperZoom />
        <ImageCropperRotate>Turn</ImageCropperRotate>
        <ImageCropperFlip>Mirror</ImageCropperFlip>
        {error && 'broken'}
      </>
    )}
  </ImageCropperRoot>
)
const selection = page.getByRole('slider', { name: 'Crop' })
const viewport = page.getByTestId('viewport')
const zoom = page.getByRole('slider', { name: 'Zoom' })

async function loaded() {
  await expect.element(selection).toBeVisible()
  reports.length = 0
}
function pointer(type: string, element: Element, x: number, y: number, init: PointerEventInit = {}) {
  const { left, top } = viewport.element().getBoundingClientRect()
  const event = { clientX: left + x, clientY: top + y, bubbles: true, cancelable: true, isPrimary: true, buttons: 1 }
  element.dispatchEvent(new PointerEvent(type, { pointerId: 1, pointerType: 'touch', ...event, ...init }))
}
const nextFrame = () => new Promise(resolve => requestAnimationFrame(resolve))

test('a picture gets a crop, and another one a fresh crop', async () => {
  const { rerender } = render(<Cropper aspectRatio={1} />)
  await expect.element(selection).toBeVisible()
  expect(reports).toEqual(['image-load', 'IMAGE-LOAD'])
  expect(crop).toEqual([300, 50, 400, 400])
  await expect.element(selection).toHaveStyle({ left: '150px', top: '25px', width: '200px' })
  await expect.element(selection).toHaveAttribute('aria-valuetext', '400 by 400 pixels, at 300, 50')
  await userEvent.click(page.getByRole('button', { name: 'Turn' }))
  expect(crop).toEqual([50, 300, 400, 400])

  reports.length = 0
  rerender(<Cropper aspectRatio={1} src={picture('other')} />)
  await expect.poll(() => reports).toEqual(['image-load', 'IMAGE-LOAD'])
  expect(crop).toEqual([300, 50, 400, 400])
  rerender(<Cropper aspectRatio={2} src={picture('other')} />)
  await expect.poll(() => reports.at(-1)).toBe('ASPECT-RATIO-CHANGE')
  expect(crop).toEqual([100, 50, 800, 400])
})

test('the crop that the page gives stays', async () => {
  render(<Cropper crop={{ x: 0, y: 0, width: 100, height: 100 }} />)
  await expect.element(selection).toBeVisible()
  expect(reports).toEqual([])
  await userEvent.click(page.getByRole('button', { name: 'Mirror' }))
  expect(crop).toEqual([900, 0, 100, 100])
  await expect.element(selection).toHaveStyle({ left: '0px' })
})

test('without its picture the cropper says so and can be tried again', async () => {
  const { rerender } = render(<Cropper src="data:image/png,broken" />)
  await expect.element(page.getByText('broken')).toBeVisible()
  await expect.element(zoom).toBeDisabled()
  rerender(<Cropper />)
  await expect.element(selection).toBeVisible()
  await expect.element(zoom).toBeEnabled()
})

test('the selection is moved and resized over the picture, until Escape takes that back', async () => {
  render(<Cropper defaultCrop={{ x: 100, y: 100, width: 200, height: 100 }} />)
  await loaded()
  const drag = async (element: Element, x: number, y: number) => {
    pointer('pointerdown', element, 60, 60)
    pointer('pointermove', document.body, 60 + x, 60 + y)
    await nextFrame()
  }
  await drag(selection.element(), 50, 10)
  expect(crop).toEqual([200, 120, 200, 100])
  await userEvent.keyboard('{Escape}')
  expect(crop).toEqual([100, 100, 200, 100])
  expect(reports.splice(0)).toEqual(['drag', 'drag'])

  await drag(page.getByRole('slider', { name: 'Bottom right corner' }).element(), 50, 0)
  pointer('pointerup', document.body, 110, 60)
  expect(crop).toEqual([100, 100, 300, 100])
  expect(reports).toEqual(['drag', 'DRAG'])
})

test('in a frame the picture follows the fingers and zooms between them', async () => {
  render(<Cropper mode="frame" aspectRatio={1} />)
  await loaded()
  const element = viewport.element()
  vi.spyOn(element, 'setPointerCapture').mockReturnValue()
  pointer('pointerdown', element, 200, 100)
  pointer('pointermove', element, 250, 100)
  expect(crop).toEqual([150, 0, 500, 500])
  // The point under the fingers' centre, 250, 125, is the picture's 400, 250.
  pointer('pointerdown', element, 250, 150, { pointerId: 2 })
  pointer('pointermove', element, 250, 75)
  pointer('pointermove', element, 250, 175, { pointerId: 2 })
  expect(crop).toEqual([275, 125, 250, 250])
  pointer('pointerup', element, 250, 75)
  pointer('pointerup', element, 250, 175, { pointerId: 2 })
  expect(reports.splice(0)).toEqual(['drag', 'pinch', 'pinch', 'PINCH'])

  const isClosed = vi.fn()
  window.addEventListener('keydown', isClosed, { once: true })
  pointer('pointerdown', element, 200, 100)
  pointer('pointermove', element, 250, 100)
  await userEvent.keyboard('{Escape}')
  expect(isClosed).not.toHaveBeenCalled()
  expect(crop).toEqual([275, 125, 250, 250])
  expect(reports).toEqual(['drag', 'drag'])
  window.removeEventListener('keydown', isClosed)
})

test('the wheel zooms in a frame only, as one gesture', async () => {
  const { rerender } = render(<Cropper mode="frame" aspectRatio={1} />)
  await loaded()
  const wheel = () => {
    const event = new WheelEvent('wheel', { deltaY: -50, bubbles: true, cancelable: true })
    viewport.element().dispatchEvent(event)
    return event.defaultPrevented
  }
  expect([wheel(), wheel()]).toEqual([true, true])
  expect(reports).toEqual(['wheel', 'wheel'])
  await expect.poll(() => reports).toEqual(['wheel', 'wheel', 'WHEEL'])
  expect(crop[2]).toBe(184)
  rerender(<Cropper aspectRatio={1} />)
  expect(wheel()).toBe(false)
})

test('keys change the crop, by a pixel of the screen at least', async () => {
  render(<Cropper defaultCrop={{ x: 100, y: 100, width: 200, height: 100 }} />)
  await loaded()
  selection.element().focus()
  await userEvent.keyboard('{ArrowRight}{Shift>}{ArrowDown}{/Shift}')
  expect(crop).toEqual([102, 120, 200, 100])
  page.getByRole('slider', { name: 'Top edge' }).element().focus()
  await userEvent.keyboard('{ArrowLeft}')
  expect(reports.splice(0)).toEqual(['step-key', 'STEP-KEY', 'step-key', 'STEP-KEY'])
  await userEvent.keyboard('{ArrowUp}')
  expect(crop).toEqual([102, 118, 200, 102])
  await userEvent.keyboard('r')
  expect(reports.at(-1)).toBe('ROTATE-KEY')
})

test('the zoom slider stops where the crop does', async () => {
  render(<Cropper minWidth={500} />)
  await loaded()
  const input = zoom.element() as HTMLInputElement
  input.value = '9'
  input.dispatchEvent(new Event('input', { bubbles: true }))
  input.dispatchEvent(new Event('change', { bubbles: true }))
  expect(reports).toEqual(['zoom-input', 'ZOOM-INPUT'])
  expect(input.value).toBe('2')
  await expect.element(zoom).toHaveAttribute('aria-valuetext', '200%')
})

test('a crop set by the page is brought inside the picture', async () => {
  const controller = createController<ImageCropperApi>()
  const { rerender } = render(<Cropper controller={controller} />)
  await loaded()
  controller.setCrop({ x: -20, y: 10, width: 2000, height: 2000 })
  expect(crop).toEqual([0, 0, 1000, 500])
  expect(() => controller.setCrop({ x: 0, y: 0, width: 10 })).toThrow(TypeError)
  rerender(<Cropper controller={controller} disabled />)
  expect(controller.rotate()).toBe(false)
  await expect.element(selection).not.toHaveAttribute('tabindex')
})
