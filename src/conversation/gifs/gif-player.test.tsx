import { expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { checkExamples } from '#design/testing/check-examples.tsx'
import { render } from '#src/lib/testing/render.tsx'
import * as gifPlayerExamples from './gif-player.examples.tsx'
import { GifSlot } from './gif-player.tsx'

test('everybody can use it in each of its states', () => checkExamples(gifPlayerExamples))

const SRC = 'data:image/svg+xml,<svg xmlns="http://www.w3.org/2000/svg" id="a"/>'
const STILL = 'data:image/svg+xml,<svg xmlns="http://www.w3.org/2000/svg" id="b"/>'
const gif = { src: SRC, still: STILL, width: 100, height: 1000 }
const picture = page.getByRole('img', { name: 'GIF' })
const button = page.getByRole('button', { name: 'Play GIF' })

test('plays on the screen until somebody stops it', async () => {
  const { host } = render(<GifSlot {...gif} reduceMotion={false} />)
  await expect.element(picture).toHaveAttribute('src', SRC)
  expect(picture.element().getBoundingClientRect()).toMatchObject({ width: 32, height: 320 })
  host.style.marginTop = '5000px'
  await expect.element(picture).toHaveAttribute('src', STILL)
  host.style.marginTop = ''
  await expect.element(picture).toHaveAttribute('src', SRC)
  await userEvent.click(button)
  await expect.element(picture).toHaveAttribute('src', STILL)
})

test('stands still for people who want it calm, until they play it', async () => {
  render(<GifSlot {...gif} reduceMotion />)
  await expect.element(picture).toHaveAttribute('src', STILL)
  await userEvent.click(button)
  await expect.element(button).toHaveAttribute('aria-pressed', 'true')
  await expect.element(picture).toHaveAttribute('src', SRC)
})

test('says so when the GIF is gone', async () => {
  const { rerender } = render(<GifSlot {...gif} src="data:image/png,broken" reduceMotion={false} />)
  await expect.element(page.getByText("This GIF isn't available")).toBeVisible()
  rerender(<GifSlot {...gif} reduceMotion={false} />)
  await expect.element(picture).toBeVisible()
})
