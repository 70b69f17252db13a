import { useState } from 'react'
import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { ButtonRoot } from '#kit/controls/button/button-root.tsx'
import { render } from '#src/lib/testing/render.tsx'
import { guardRowPresses } from './row-presses.ts'

const press = (name: string) => (page.getByRole('button', { name }).element() as HTMLElement).click()

test('a second press meets neither the row under way nor the one that moves up', async () => {
  const done: string[] = []
  let finish = () => {}
  const List = () => {
    const [rows, setRows] = useState(['first', 'second'])
    const remove = async (row: string) => {
      done.push(row)
      await new Promise<void>(resolve => (finish = resolve))
      setRows(others => others.filter(other => other !== row))
    }
    return (
      <div ref={guardRowPresses}>
        {rows.map(row => (
          <div key={row}>
            <ButtonRoot onClick={() => remove(row)}>Remove {row}</ButtonRoot>
            <ButtonRoot onClick={() => void done.push(`keep ${row}`)}>Keep {row}</ButtonRoot>
          </div>
        ))}
      </div>
    )
  }
  render(<List />)
  press('Remove first')
  await expect.element(page.getByRole('button', { name: 'Remove first' })).toHaveAttribute('data-pending')
  press('Keep first')
  finish()
  await expect.poll(() => page.getByText('Remove first').elements()).toEqual([])
  press('Remove second')
  expect(done).toEqual(['first'])

  await expect.poll(() => (press('Keep second'), done)).toEqual(['first', 'keep second'])
})
