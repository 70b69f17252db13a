import '#design/sheets.css'
import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { render } from '#src/lib/testing/render.tsx'
import { checkExamples } from '../testing/check-examples.tsx'
import { MwTicketPriority, MwTicketStatus, type TicketPriority, type TicketStatus } from './ticket-marks.tsx'
import * as ticketExamples from './ticket.examples.tsx'
import { MwTicketList, MwTicketListItem } from './ticket.tsx'

test('everybody can use them in each of their states', () => checkExamples(ticketExamples))

test('what a bot sends and nobody knows is shown as nothing special', () => {
  render(
    <>
      <MwTicketStatus status={'constructor' as TicketStatus} />
      <MwTicketPriority priority={'soon' as TicketPriority} />
    </>,
  )
  const labels = page
    .getByRole('img')
    .elements()
    .map(mark => mark.getAttribute('aria-label'))
  expect(labels).toEqual(['No status', 'No priority'])
})

test('a row that can be pressed is named by what is pressed', () => {
  render(
    <MwTicketList>
      <MwTicketListItem status="done" interactive render={<button />} aria-label="HL-9" className="card">
        Leave
      </MwTicketListItem>
    </MwTicketList>,
  )
  const row = page.getByRole('listitem').element()
  expect([row.getAttribute('data-status'), row.classList.contains('card')]).toEqual(['done', true])
  expect(page.getByRole('button', { name: 'HL-9' }).element().parentElement).toBe(row)
})
