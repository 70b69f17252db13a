import '#design/sheets.css'
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { checkExamples } from '#design/testing/check-examples.tsx'
import { render } from '#src/lib/testing/render.tsx'
import * as embedExamples from './link-embed.examples.tsx'
import { LinkEmbed } from './link-embed.tsx'

const URL = 'https://harborloom.example/'

test('everybody can use it in each of its states', () => checkExamples(embedExamples))

test('a page that says nothing about itself has no preview', () => {
  expect(render(<LinkEmbed embed={{ url: URL }} onRemove={() => {}} />).host.innerHTML).toBe('')
})

test('a lone picture leads to its page', async () => {
  const remove = vi.fn()
  render(<LinkEmbed embed={{ url: URL, image: embedExamples.HARBOUR }} onRemove={remove} />)
  await expect.element(page.getByRole('link', { name: `Open image: ${URL}` })).toHaveAttribute('href', URL)
  await userEvent.click(page.getByRole('button', { name: 'Remove all previews' }))
  expect(remove).toHaveBeenCalledOnce()
})

test('an address that would run code is no link', () => {
  const embed = { url: 'javascript:alert(1)', title: 'Win a boat', image: embedExamples.HARBOUR }
  const { host } = render([<LinkEmbed key="1" embed={embed} />, <LinkEmbed key="2" embed={{ ...embed, title: '' }} />])
  expect([host.querySelectorAll('a').length, host.textContent]).toEqual([0, 'Win a boat'])
})
