import '#design/sheets.css'
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { checkExamples } from '#design/testing/check-examples.tsx'
import { render } from '#src/lib/testing/render.tsx'
import * as rowsExamples from './system-rows.examples.tsx'
import { JoinRow } from './system-lines.tsx'

test('everybody can use them in each of their states', () => checkExamples(rowsExamples))

const clap = { emoji: '👏', count: 1, mine: false, names: ['Ben'] }
const wave = { ...clap, emoji: '👋' }
test.each([
  ['', { onReact: vi.fn() }, 'Ada joined the server.👋 Wave'],
  ['', { onReact: vi.fn(), reactions: [clap] }, 'Ada joined the server.👋 Wave'],
  ['Ada joined the server.', {}, 'Ada joined the server.'],
  ['', { mine: true }, 'Ada joined the server.Say hi, or ask a bot to make something.'],
  ['', { mine: true, reactions: [clap] }, 'Ada joined the server.'],
  ['', { mine: true, reactions: [wave] }, expect.stringMatching(/^Ada joined the server.👋1/)],
  ['Ada came back', { onReact: vi.fn() }, 'Ada came back'],
])('a join with the text “%s” and %j', (text, props, expected) => {
  const { host } = render(<JoinRow name="Ada" text={text} {...props} />)
  expect(host.innerText.replaceAll('\n', '')).toEqual(expected)
})

test('a request that couldn’t be copied starts anew when it is opened again', async () => {
  const copying = vi.spyOn(navigator.clipboard, 'writeText').mockRejectedValue(new Error('Denied'))
  render(rowsExamples.coveringExamples['a saved request'])
  await userEvent.click(page.getByRole('button', { name: 'Copy saved request' }))
  await expect.element(page.getByRole('alert')).toHaveTextContent("Couldn't copy.")
  await userEvent.keyboard('{Escape}')
  await userEvent.click(page.getByText('View saved request'))
  await expect.element(page.getByRole('button', { name: 'Copy saved request' })).toBeVisible()
  expect(page.getByRole('alert').query()).toBeNull()
  copying.mockRestore()
})
