import '#design/sheets.css'
import { afterEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { Button } from '#design/button/button.tsx'
import { checkExamples } from '#design/testing/check-examples.tsx'
import { render } from '#src/lib/testing/render.tsx'
import { gifColumns } from './gif-columns.ts'
import * as gifPopover from './gif-popover.examples.tsx'
import { GifPopover } from './gif-popover.tsx'
import { gifProviders } from './gif-providers.ts'
import { createGifSearch } from './gif-search.ts'
import { gifServices, testGifSettings } from './testing/gif-services.ts'

afterEach(() => void vi.unstubAllGlobals())

const gifs = [
  ...Array.from({ length: 30 }, (_, index) => ({ id: `dog-${index}`, title: `Dog ${index}` })),
  { id: 'tall', title: 'Tall cat', width: 100, height: 200 },
  { id: 'cat-1', title: 'Cat 1' },
  { id: 'cat-2', title: 'Cat 2' },
  { id: 'cat-3', title: 'Cat 3' },
]

function openPicker() {
  const services = gifServices(gifs)
  vi.stubGlobal('fetch', services.fetch)
  const search = createGifSearch({
    providers: gifProviders(testGifSettings),
    first: 'klipy',
    remember: () => {},
    pause: 10,
  })
  const picked: string[] = []
  render(
    <GifPopover search={search} onPick={(provider, { id }) => picked.push(`${provider} ${id}`)}>
      <Button>GIF</Button>
    </GifPopover>,
  )
  return { services, search, picked }
}
const field = page.getByRole('combobox', { name: 'Search GIFs' })
const active = () => document.querySelector('[role=option][aria-selected=true]')?.getAttribute('aria-label')

test('everybody can use it in each of its states', () => checkExamples(gifPopover))

test('what is searched for is picked by Enter', async () => {
  const { picked, search } = openPicker()
  await userEvent.click(page.getByRole('button', { name: 'GIF' }))
  await expect.element(page.getByText('Popular now')).toBeVisible()
  await expect.element(field).toHaveFocus()
  await userEvent.keyboard('{Enter}')
  expect([picked, active()]).toEqual([[], undefined])

  await userEvent.keyboard('cat')
  await expect.poll(active).toBe('Tall cat')
  await expect.element(page.getByText('Popular now')).not.toBeInTheDocument()
  // The tall one fills the first column; the others stand beside it.
  await userEvent.keyboard('{ArrowRight}')
  expect(active()).toBe('Cat 2')
  await userEvent.keyboard('{ArrowRight}{ArrowDown}{ArrowDown}')
  expect(active()).toBe('Cat 3')
  await userEvent.keyboard('{Enter}')
  expect(picked).toEqual(['klipy cat-3'])
  await expect.element(field).not.toBeInTheDocument()
  expect(search.snapshot().word).toBe('')
})

test('the list goes on when its end comes near, and another provider can be asked', async () => {
  const { services } = openPicker()
  await userEvent.click(page.getByRole('button', { name: 'GIF' }))
  await expect.element(page.getByRole('option', { name: 'Dog 0', exact: true })).toBeVisible()
  expect(services.requests()).toHaveLength(1)
  page.getByRole('option', { name: 'Dog 23' }).element().scrollIntoView()
  await expect.element(page.getByRole('option', { name: 'Cat 3' })).toBeInTheDocument()
  await userEvent.click(page.getByText('GIPHY'))
  await expect.element(field).toHaveAttribute('placeholder', 'Search GIPHY')
  await expect.poll(() => services.requests().at(-1)).toContain('/v1/gifs/trending')
})

test('each picture goes to the shorter column; one without a size counts as a square', () => {
  const wide = { width: 200, height: 100 }
  expect(gifColumns([wide, wide, wide, { width: 200, height: 0 }, wide, wide])).toEqual([0, 1, 0, 1, 0, 0])
})
