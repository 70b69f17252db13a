import { defaultEmojiDataResolver } from 'frimousse'
import { beforeEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import '#design/sheets.css'
import { Button } from '#design/button/button.tsx'
import { checkExamples } from '#design/testing/check-examples.tsx'
import { render } from '#src/lib/testing/render.tsx'
import { CustomEmoji } from './custom-emoji.tsx'
import { customEmojiContext, type CustomEmojiEntry } from './custom-emoji-context.ts'
import { emojiDataPath } from './emoji-data.ts'
import * as emojiPickerExamples from './emoji-picker.examples.tsx'
import { EmojiPicker } from './emoji-picker.tsx'
import { suggestCustomEmoji } from './find-custom-emoji.ts'
import { pushRecentEmoji, readRecentEmoji, useRecentEmoji } from './recent-emoji.ts'
import { searchEmoji, useEmojiSearch } from './search-emoji.ts'
import { setSkinTone } from './skin-tone.ts'

const PICTURE = 'data:image/gif;base64,R0lGODlhAQABAAAAACH5BAEKAAEALAAAAAABAAEAAAICTAEAOw=='
const entries: readonly CustomEmojiEntry[] = [
  { id: '1', name: 'party_cat', url: PICTURE, former: ['dance'] },
  { id: '2', name: 'cat', url: PICTURE },
  { id: '3', name: 'gone', url: 'data:image/png,broken' },
]

beforeEach(() => localStorage.clear())

test('everybody can use the picker', async () => {
  await defaultEmojiDataResolver('en', { emojibaseUrl: emojiDataPath }) // else it may have nothing to show yet
  await checkExamples(emojiPickerExamples)
})

test('keeps what was picked last, newest first', async () => {
  const Recent = () => useRecentEmoji(3).join(' ')
  const { host } = render(<Recent />)
  expect(readRecentEmoji(5)).toEqual(['👍', '❤️', '😂', '🎉', '🔥'])
  for (const emoji of ['🔥', '👍', '😂', ':cat:', '👍']) pushRecentEmoji(emoji)
  expect(readRecentEmoji(4)).toEqual(['👍', '😂', '🔥', '❤️'])
  expect(readRecentEmoji(3, () => true)).toEqual(['👍', ':cat:', '😂'])
  expect(JSON.parse(localStorage.getItem('quorvex/emoji-recent') ?? '')).toEqual(['👍', ':cat:', '😂', '🔥'])
  await expect.poll(() => host.textContent).toBe('👍 😂 🔥')
  localStorage.setItem('quorvex/emoji-recent', 'broken')
  expect(readRecentEmoji(1)).toEqual(['👍'])
})

test("finds the server's own emoji by part of their names", () => {
  expect(suggestCustomEmoji(entries, ':CAT')).toEqual([
    { emoji: ':cat:', label: 'cat' },
    { emoji: ':party_cat:', label: 'party_cat' },
  ])
})

test("draws the server's own emoji, also by former names, and their names when the picture fails", async () => {
  const { host } = render(
    <customEmojiContext.Provider value={entries}>
      {[':dance:', ':gone:', ':x:', ':Cat:', '👍'].map(emoji => (
        <p key={emoji}>
          <CustomEmoji emoji={emoji} />
        </p>
      ))}
    </customEmojiContext.Provider>,
  )
  await expect.element(page.getByAltText(':dance:')).toHaveAttribute('src', PICTURE)
  await expect.element(page.getByTitle(':gone:')).toHaveTextContent(':gone:')
  expect(host.textContent).toBe(':gone::x::Cat:👍')
})

test('finds standard emoji: first by their whole name, last by their tags', async () => {
  expect(searchEmoji('smile')).toEqual([])
  const Search = () =>
    useEmojiSearch('smile')
      .map(({ emoji }) => emoji)
      .join(' ')
  const { host } = render(<Search />)
  await expect.poll(() => host.textContent).toMatch(/🙂|😸/)
  for (const words of ['thumbs_u', 'Thumbs u']) expect(searchEmoji(words)[0]).toMatchObject({ emoji: '👍' })
  setSkinTone('dark')
  expect(searchEmoji('thumbs_u', 1)).toEqual([{ emoji: '👍🏿', label: 'Thumbs up' }])
})

function showPicker(onPick: (emoji: string) => void) {
  render(
    <customEmojiContext.Provider value={entries}>
      <EmojiPicker onPick={onPick}>
        <Button>React</Button>
      </EmojiPicker>
    </customEmojiContext.Provider>,
  )
  return userEvent.click(page.getByRole('button', { name: 'React' }))
}

test('picks an emoji with the keys, from the search and from the grid', async () => {
  const onPick = vi.fn<(emoji: string) => void>()
  await showPicker(onPick)
  const search = page.getByRole('combobox', { name: 'Search emoji' })
  await expect.element(search).toHaveFocus()
  await userEvent.keyboard('thumbs')
  await expect.element(page.getByRole('option', { name: ':thumbs_up:' })).toHaveAttribute('aria-selected', 'true')
  const closing = search.element()
  await userEvent.keyboard('{ArrowDown}{Enter}')
  expect(onPick).toHaveBeenLastCalledWith('👎')
  // Roles don't find it any more while it fades away.
  await expect.poll(() => closing.isConnected).toBe(false)

  await userEvent.click(page.getByRole('button', { name: 'React' }))
  await expect.element(search).toHaveValue('')
  await expect.element(page.getByRole('button', { name: 'React with 👎' })).toBeVisible()
  await userEvent.keyboard('{Shift>}')
  await userEvent.click(page.getByRole('button', { name: ':cat:' }))
  await userEvent.keyboard('{/Shift}')
  expect(onPick).toHaveBeenLastCalledWith(':cat:')
  await expect.element(search).toBeVisible()
})
