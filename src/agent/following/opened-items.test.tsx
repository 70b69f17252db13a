import { expect, test } from 'vitest'
import { render } from '#src/lib/testing/render.tsx'
import { openedItems, showOpenedItems, useOpenedItem } from './opened-items.ts'

const Board = ({ name, initial }: { readonly name: string; readonly initial?: string }) => {
  const [opened = 'none', open] = useOpenedItem(name, initial)
  return <button onClick={() => open('own')}>{opened}</button>
}

test('a list has open what a leader has open there, whenever it comes, and what the person opens', async () => {
  showOpenedItems({ late: 'a', other: null })
  const { host, unmount } = render(
    <>
      <Board name="late" />
      <Board name="other" initial="linked" />
    </>,
  )
  const shown = () => Array.from(host.querySelectorAll('button'), button => button.textContent)
  await expect.poll(shown).toEqual(['a', 'linked'])
  const led = { late: 'b' }
  showOpenedItems(led)
  await expect.poll(shown).toEqual(['b', 'linked'])
  host.querySelector('button')?.click()
  await expect.poll(openedItems.get).toEqual({ late: 'own', other: 'linked' })
  showOpenedItems(led)
  await expect.poll(shown).toEqual(['b', 'linked'])
  showOpenedItems({ late: null, other: null })
  await expect.poll(shown).toEqual(['none', 'none'])
  unmount()
  await expect.poll(openedItems.get).toEqual({})
  showOpenedItems({})
})
