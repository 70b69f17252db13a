import '#design/sheets.css'
import type { ComponentProps } from 'react'
import { afterEach, expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { createToaster } from '#kit/overlays/toast/toaster.ts'
import { render } from '#src/lib/testing/render.tsx'
import { checkExamples } from '../testing/check-examples.tsx'
import * as toastExamples from './toast-viewport.examples.tsx'
import { MwToastViewport } from './toast-viewport.tsx'

afterEach(() => page.viewport(414, 896))

test('everybody can use it in each of its states', () => checkExamples(toastExamples))

type Place = Pick<ComponentProps<typeof MwToastViewport>, 'side' | 'align'>

test.each<[place: Place, left: number, top: number]>([
  [{}, 1000 - 16 - 384, 800 - 16 - 46],
  [{ side: 'top', align: 'center' }, (1000 - 384) / 2, 16],
  [{ side: 'top', align: 'start' }, 16, 16],
])('a toast at %o lies at %i, %i', async (place, left, top) => {
  await page.viewport(1000, 800)
  document.documentElement.classList.add('reduce-motion')
  const toaster = createToaster()
  render(<MwToastViewport toaster={toaster} {...place} />)
  toaster('Saved')
  const placeOf = () => {
    const box = page.getByRole('listitem').query()?.getBoundingClientRect()
    return box && [box.left, Math.round(box.top)]
  }
  await expect.poll(placeOf).toEqual([left, top])
})

test('a call is answered or declined, and not merely dismissed', async () => {
  const toaster = createToaster()
  const pressed: string[] = []
  render(<MwToastViewport toaster={toaster} />)
  toaster({
    title: 'Mara',
    data: { media: <img alt="Mara" />, actionVariant: 'success' },
    action: { label: 'Answer', onAction: () => pressed.push('answer') },
    cancel: { label: 'Decline', onCancel: () => pressed.push('decline') },
  })
  await expect.element(page.getByRole('img', { name: 'Mara' })).toBeInTheDocument()
  const names = page
    .getByRole('button')
    .elements()
    .map(({ textContent }) => textContent)
  expect(names).toEqual(['Answer', 'Decline'])
  await userEvent.click(page.getByRole('button', { name: 'Decline' }))
  await expect.poll(() => pressed).toEqual(['decline'])
  await expect.element(page.getByRole('listitem')).not.toBeInTheDocument()
})
