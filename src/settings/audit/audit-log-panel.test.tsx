import '#design/sheets.css'
import { beforeEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { defaultToaster } from '#kit/overlays/toast/toaster.ts'
import type { AuditEntry } from '#modules/server/data.ts'
import { renderWith } from '#src/backend/modules/testing/render-with.tsx'
import { fakeBackend } from '#src/records/testing/fake-backend.ts'
import { AuditLogPanel } from './audit-log-panel.tsx'

const entry = (number: number): AuditEntry => ({
  id: `e${number}`,
  serverId: 's1',
  kind: 'engine',
  by: 'a-1',
  byName: `Step ${number}`,
  at: new Date(Date.UTC(2026, 10, 1, 0, number)).toISOString(),
})

/** A log that gives two entries a page. */
function startLog() {
  const log = [4, 3, 2, 1].map(entry)
  const backend = fakeBackend({
    'server.auditLog': ({ cursor }) => {
      const start = cursor ? log.findIndex(({ id }) => id === cursor) + 1 : 0
      const items = log.slice(start, start + 2)
      return { items, ...(start + 2 < log.length && { next: items.at(-1)?.id }) }
    },
    'server.exportAuditLog': () => {
      log.unshift(entry(5))
      return { items: log.slice(1, 2), truncated: true, entry: log[0] }
    },
  })
  const { host } = renderWith(backend, <AuditLogPanel serverId="s1" />, 'me')
  return { backend, steps: () => Array.from(host.querySelectorAll('strong'), name => name.textContent.slice(5)).join() }
}

beforeEach(() => {
  const click = vi.spyOn(HTMLAnchorElement.prototype, 'click').mockImplementation(() => {})
  return () => click.mockRestore()
})

test('the export’s own entry comes on top, and none is lost below', async () => {
  const { backend, steps } = startLog()
  await expect.poll(steps).toBe('4,3')
  await userEvent.click(page.getByRole('button', { name: 'Load older' }))
  await expect.poll(steps).toBe('4,3,2,1')
  await expect.element(page.getByRole('button', { name: 'Load older' })).not.toBeInTheDocument()

  await page.getByLabelText('From').fill('2026-11-01')
  await page.getByLabelText('To').fill('2026-11-01')
  await userEvent.click(page.getByRole('button', { name: 'Download CSV' }))
  await expect.poll(steps).toBe('5,4,3,2,1')
  expect(backend.inputs()).toContainEqual(
    expect.objectContaining({ since: '2026-11-01T00:00:00.000Z', until: '2026-11-01T23:59:59.999Z' }),
  )
  expect(defaultToaster.toasts().map(({ title }) => title)).toEqual([
    'Only the newest rows are in the file. Pick fewer days to get the others.',
  ])
})
