import type { ComponentProps } from 'react'
import { beforeEach, expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { render } from '#src/lib/testing/render.tsx'
import { AvatarFallback, AvatarImage, AvatarRoot } from './avatar-parts.tsx'

const picture = (width: number) =>
  `data:image/svg+xml,${encodeURIComponent(`<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="9"/>`)}`

/** What the avatar reports, with the reasons. */
const reports: string[] = []
beforeEach(() => {
  reports.length = 0
})

type Props = ComponentProps<typeof AvatarRoot> & { readonly src?: string; readonly delay?: number }
const Person = ({ src, delay, ...props }: Props) => (
  <AvatarRoot onLoadingStatusChange={(status, { reason }) => reports.push(`${status} ${reason}`)} {...props}>
    {src !== undefined && <AvatarImage src={src} alt="Mara" />}
    <AvatarFallback delay={delay}>M</AvatarFallback>
  </AvatarRoot>
)
const image = page.getByAltText('Mara')
const fallback = page.getByText('M')

test('the fallback stands in until the picture is there, and again when it goes', async () => {
  const { rerender } = render(<Person src={picture(8)} />)
  await expect.element(image).toBeVisible()
  await expect.element(fallback).not.toBeInTheDocument()
  rerender(<Person src={picture(9)} />)
  await expect.poll(() => (image.element() as HTMLImageElement).naturalWidth).toBe(9)
  expect(reports.filter(report => !report.startsWith('loading'))).toEqual(['loaded image-load'])

  rerender(<Person />)
  await expect.element(fallback).toBeVisible()
  expect(reports.at(-1)).toBe('idle src-change')
})

test('a broken picture stays out of sight', async () => {
  render(<Person src="data:image/png,broken" />)
  await expect.element(fallback).toHaveAttribute('data-loading-status', 'error')
  expect(reports).toEqual(['loading src-change', 'error image-error'])
  expect(document.querySelector('img')?.getAttribute('aria-hidden')).toBe('true')
})

test.each([
  { name: 'of the fallback', props: { delay: 50, fallbackDelay: 5000 } },
  { name: 'of the avatar', props: { fallbackDelay: 50 } },
])('the fallback waits for the delay $name', async ({ props }) => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  render(<Person {...props} />)
  await Promise.resolve()
  vi.advanceTimersByTime(49)
  expect(fallback.query()).toBeNull()
  vi.advanceTimersByTime(1)
  vi.useRealTimers()
  await expect.element(fallback).toBeVisible()
})
