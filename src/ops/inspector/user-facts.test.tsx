import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from '#src/lib/testing/render.tsx'
import { sampleOpsData } from '../testing/sample-ops-data.ts'
import { UserFacts } from './user-facts.tsx'

test('“Grant” can be pressed once a number is written, and asks about one that can’t be granted', async () => {
  const user = sampleOpsData.users.find(({ comped }) => !comped)
  if (!user) throw new Error('Nobody is there')
  const onSupportAction = vi.fn(async () => {})
  const directory = { users: [user], servers: [], tenants: [] }
  render(<UserFacts user={user} directory={directory} onJump={() => {}} onSupportAction={onSupportAction} />)
  const field = page.getByRole('textbox', { name: 'Custom credit USD' })
  const grant = page.getByRole('button', { name: 'Grant' })
  await userEvent.type(field, '0.5')
  await userEvent.tab()
  await userEvent.click(field)
  await userEvent.keyboard('{Control>}a{/Control}6.25')
  await expect.element(field).toHaveValue('6.25')

  const offered: string[] = []
  for (const text of ['12.5', '', '0', '-5', '1.234', '0.5']) {
    await userEvent.fill(field, '')
    if (text) await userEvent.type(field, text)
    if (!(grant.element() as HTMLButtonElement).disabled) offered.push(text)
  }
  expect(offered).toEqual(['12.5', '1.234', '0.5'])
  await userEvent.click(grant)
  await expect.element(page.getByText('Write at least $1.')).toBeVisible()
  expect(onSupportAction).not.toHaveBeenCalled()
})
