import '#design/sheets.css'
import { expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { checkExamples } from '#design/testing/check-examples.tsx'
import { sampleAccount } from '#modules/testing/sample-rows.ts'
import { renderWith } from '#src/backend/modules/testing/render-with.tsx'
import { fakeBackend } from '#src/records/testing/fake-backend.ts'
import { ReportsPanel } from './reports-panel.tsx'
import * as reportsExamples from './reports.examples.tsx'

test('everybody can use them', () => checkExamples(reportsExamples))

const at = '2026-11-27T12:05:00.000Z'
const open = { id: 'r1', serverId: 's1', by: 'ana', targetUser: 'sam', to: 'server', state: 'open', createdAt: at }

test('a report is handled only once what was decided is done', async () => {
  let isRefused = true
  const reports = [{ ...open, reason: 'spam' }]
  const backend = fakeBackend({
    'account.lookupMany': () => [sampleAccount('sam', { displayName: 'Sam' })],
    'moderation.listReports': () => ({ items: reports }),
    'member.ban': input => {
      if (isRefused) throw Object.assign(new Error('The caller can’t do this'), { code: 'NOT_ALLOWED', status: 403 })
      return { ...input, by: 'me', createdAt: at }
    },
    'moderation.resolveReport': () => ({ ...reports.pop(), state: 'done' }),
  })
  renderWith(backend, <ReportsPanel serverId="s1" can={right => right === 'can_ban'} />, 'me')
  const report = page.getByRole('article', { name: 'Report about Sam' })
  const ban = async () => {
    await userEvent.click(report.getByRole('button', { name: 'Ban' }))
    await userEvent.click(page.getByRole('alertdialog').getByRole('button', { name: 'Ban' }))
    await expect.element(page.getByRole('alertdialog')).not.toBeInTheDocument()
  }
  await ban()
  expect(backend.called()).not.toContain('moderation.resolveReport')
  isRefused = false
  await ban()
  await expect.element(page.getByText('No open reports.')).toBeVisible()
  expect(backend.inputs()).toContainEqual(expect.objectContaining({ memberId: 'sam', reason: 'Reported: spam' }))
  expect(backend.inputs()).toContainEqual(expect.objectContaining({ reportId: 'r1', action: 'banned' }))
})
