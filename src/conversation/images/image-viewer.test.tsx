import '#design/sheets.css'
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { checkExamples } from '#design/testing/check-examples.tsx'
import { centerOf, mouse, restingCenterOf } from '#kit/behaviours/testing/pointer.ts'
import { render } from '#src/lib/testing/render.tsx'
import { type GalleryImage, ImageGallery, ImageGalleryTrigger } from './image-gallery.tsx'
import * as imageViewerExamples from './image-viewer.examples.tsx'
import { ImageViewerDialog } from './image-viewer-dialog.tsx'

test('everybody can use it in each of its states', () => checkExamples(imageViewerExamples))

const pictureOf = (alt: string, width: number, height: number): GalleryImage => ({
  alt,
  src: `data:image/svg+xml,${encodeURIComponent(
    `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}"><rect width="100%" height="100%"/></svg>`,
  )}`,
})
const small = pictureOf('small', 100, 60)
const large = pictureOf('large', 4000, 3000)

const show = (images: readonly GalleryImage[], index = 0) =>
  render(
    <ImageGallery images={images} defaultIndex={index} defaultOpen>
      <ImageViewerDialog />
    </ImageGallery>,
  )
const zoom = page.getByRole('group', { name: 'Zoom' })
const frameOf = (name: string) => page.getByRole('group', { name, exact: true })
const picture = page.getByRole('img')
const boxOf = (locator: typeof picture) => locator.element().getBoundingClientRect()

test('shows a small picture in its size, and closer at a double click', async () => {
  show([small])
  await expect.element(zoom).toHaveTextContent('100%')
  await expect.element(page.getByRole('button', { name: 'Zoom out' })).toHaveAttribute('aria-disabled', 'true')
  const centerX = (locator: typeof picture) => Math.round(centerOf(locator.element())[0])
  await expect.poll(() => centerX(picture) - centerX(frameOf('small'))).toBe(0)
  await userEvent.dblClick(picture)
  await expect.element(zoom).toHaveTextContent('200%')
  await userEvent.dblClick(picture)
  await expect.element(zoom).toHaveTextContent('100%')
})

test('fits a large picture, and never shows a gap beside a zoomed one', async () => {
  show([large])
  await expect.element(zoom).toHaveTextContent(/^\d\d?%$/)
  const frame = frameOf('large')
  await expect.element(frame).toHaveFocus()
  expect(boxOf(picture).height).toBeLessThanOrEqual(boxOf(frame).height + 1)
  await userEvent.keyboard('0')
  await expect.element(zoom).toHaveTextContent('100%')
  const from = await restingCenterOf(frame.element())
  const to = [from[0] + 3000, from[1] + 3000] as const
  await mouse.down(from)
  await mouse.drag(to)
  await mouse.up(to)
  expect(boxOf(picture)).toMatchObject({ left: boxOf(frame).left, top: boxOf(frame).top })
  await userEvent.keyboard('{ArrowRight}')
  expect(boxOf(picture).left).toBe(boxOf(frame).left - 64)
  await userEvent.keyboard('++++++++')
  await expect.element(zoom).toHaveTextContent('400%')
  await userEvent.keyboard('--------------------------')
  await expect.element(page.getByRole('button', { name: 'Zoom out' })).toHaveAttribute('aria-disabled', 'true')
})

test('steps through several pictures in a circle', async () => {
  const onIndexChange = vi.fn<(index: number, details: { reason: string }) => void>()
  render(
    <ImageGallery
      images={[small, large, { src: 'data:image/png,broken', alt: 'broken' }]}
      onIndexChange={onIndexChange}
    >
      <ImageGalleryTrigger index={1}>Open</ImageGalleryTrigger>
      <ImageViewerDialog />
    </ImageGallery>,
  )
  await userEvent.click(page.getByRole('button', { name: 'Open' }))
  await expect.element(page.getByText('2 of 3')).toBeVisible()
  await userEvent.keyboard('{ArrowRight}')
  await expect.element(page.getByText("This image can't be shown.")).toBeVisible()
  expect(zoom.query()).toBeNull()
  await userEvent.click(page.getByRole('button', { name: 'Next image' }))
  await expect.element(frameOf('small')).toBeVisible()
  await userEvent.keyboard('{ArrowLeft}')
  await expect.element(page.getByText('3 of 3')).toBeVisible()
  expect(onIndexChange.mock.calls.map(([index, { reason }]) => `${index} ${reason}`)).toEqual([
    '1 trigger-press',
    '2 arrow-key',
    '0 step-press',
    '2 arrow-key',
  ])
})
