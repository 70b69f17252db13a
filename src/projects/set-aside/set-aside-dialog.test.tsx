import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import '#design/sheets.css'
import { checkExamples } from '#design/testing/check-examples.tsx'
import { render } from '#src/lib/testing/render.tsx'
import * as dialogExamples from './set-aside.examples.tsx'
import { SetAsideDialog } from './set-aside-dialog.tsx'
import { threadLinkClick } from './thread-link-click.ts'

test('everybody can use it in each of its states', () => checkExamples(dialogExamples))

test('a day that is over isn’t taken, and stays to be changed', async () => {
  const onSet = vi.fn()
  render(<SetAsideDialog title="Sort it" open onOpenChange={() => {}} onSet={onSet} />)
  await userEvent.click(page.getByRole('combobox'))
  await userEvent.click(page.getByRole('option', { name: 'Pick a date…' }))
  const set = page.getByRole('button', { name: 'Set aside' })
  await expect.element(set).toBeDisabled()
  const day = page.getByLabelText('Date to bring it back')
  await userEvent.fill(day, '2020-01-01')
  await userEvent.click(set)
  expect(onSet).not.toHaveBeenCalled()
  await userEvent.fill(day, '2999-01-01')
  await userEvent.click(set)
  expect(onSet).toHaveBeenCalledWith(new Date(2999, 0, 1, 9).getTime())
})

test('links to threads open them in place; other links and clicks are left alone', async () => {
  const opened = vi.fn((id: string) => id === 't1')
  const navigate = vi.fn()
  const left = vi.fn()
  const paths = ['/modules/threads/t1', '/modules/threads/t2', '/modules/threads/t3?x=1']
  render(
    <div onClickCapture={threadLinkClick({ openThread: opened, navigate })} role="presentation">
      {paths.map(path => (
        <a
          key={path}
          href={path}
          onClick={event => {
            if (!event.defaultPrevented) left(path)
            event.preventDefault()
          }}
        >
          <b>{path}</b>
        </a>
      ))}
    </div>,
  )
  for (const path of paths) await userEvent.click(page.getByText(path))
  await userEvent.click(page.getByText('/modules/threads/t1'), { modifiers: ['Shift'] })
  expect(opened.mock.calls).toEqual([['t1'], ['t2']])
  expect(navigate.mock.calls).toEqual([['/modules/threads/t2']])
  expect(left.mock.calls).toEqual([[paths[2]], [paths[0]]])
})
