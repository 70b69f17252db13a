import '#design/sheets.css'
import { useState } from 'react'
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from '#src/lib/testing/render.tsx'
import { TrailHeader } from './trail-header.tsx'
import { TrailRow, TrailRowButton, TrailSection, TrailSections } from './trail-list.tsx'

test('a header that gets narrow drops its labels, then folds its actions into a menu', async () => {
  const chat = vi.fn()
  const Header = () => {
    const [width, setWidth] = useState(900)
    return (
      <div style={{ width }}>
        {[900, 480, 240].map(next => (
          <button key={next} type="button" onClick={() => setWidth(next)}>
            {next}
          </button>
        ))}
        <TrailHeader
          crumb="Changes"
          actions={[
            { key: 'chat', label: 'Chat with Reviewer', icon: 'message', onClick: chat },
            { key: 'thread', label: 'Open the thread', icon: 'thread', onClick: () => {} },
            { key: 'revert', label: 'Revert the commit', icon: 'reply', onClick: () => {}, primary: true },
          ]}
          links={[{ key: 'pr', label: 'PR #42 on the host', href: 'https://git.example/42' }]}
        />
      </div>
    )
  }
  render(<Header />)
  const action = page.getByRole('button', { name: 'Chat with Reviewer' })
  await expect.element(action).toHaveTextContent('Chat with Reviewer')
  await userEvent.click(page.getByRole('button', { name: '480' }))
  await expect.element(action).toHaveTextContent(/^$/)
  await userEvent.click(page.getByRole('button', { name: '240' }))
  await expect.element(action).not.toBeInTheDocument()
  await expect.element(page.getByRole('button', { name: 'Revert the commit' })).toBeVisible()
  const more = page.getByRole('button', { name: 'More actions' })
  expect(more.element().getBoundingClientRect().right).toBeLessThanOrEqual(240)
  await userEvent.click(more)
  await userEvent.click(page.getByRole('menuitem', { name: 'Chat with Reviewer' }))
  expect(chat).toHaveBeenCalledOnce()
  await userEvent.click(page.getByRole('button', { name: '900' }))
  await expect.element(action).toHaveTextContent('Chat with Reviewer')
})

test('long lists share the column, and a closed one leaves it', async () => {
  const Column = () => {
    const [open, setOpen] = useState(true)
    const rows = (count: number) =>
      Array.from({ length: count }, (_, index) => (
        <TrailRow key={index}>
          <TrailRowButton mark={null} title={`Change ${index}`} onClick={() => {}} />
        </TrailRow>
      ))
    return (
      <div style={{ height: 400, width: 240 }}>
        <TrailSections aria-label="Groups">
          <TrailSection label="Runs" count={5} open siblingsOpen={open} onOpenChange={() => {}}>
            {rows(5)}
          </TrailSection>
          <TrailSection label="Landed" count={90} open={open} siblingsOpen onOpenChange={setOpen}>
            {rows(90)}
          </TrailSection>
        </TrailSections>
      </div>
    )
  }
  render(<Column />)
  const heights = () =>
    page
      .getByRole('list')
      .elements()
      .map(list => list.closest('[data-slot$="viewport"]')?.clientHeight ?? 0)
  const [runs = 0, landed = 0] = heights()
  expect([runs > 60, landed > 100, runs + landed < 400]).toEqual([true, true, true])
  await userEvent.click(page.getByRole('button', { name: /Landed/ }))
  await expect.poll(() => heights().length).toBe(1)
  await expect.element(page.getByRole('button', { name: /Landed/ })).toHaveTextContent('90')
})
