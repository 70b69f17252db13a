import '#design/sheets.css'
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { checkExamples } from '#design/testing/check-examples.tsx'
import { render } from '#src/lib/testing/render.tsx'
import * as botsExamples from './bots.examples.tsx'
import { BotProfileCard } from './profile/bot-profile-card.tsx'
import { type Routine, routineLine } from './profile/bot-routines.tsx'
import { BotInviteForm } from './share/bot-invite-form.tsx'

test('everybody can use them in each of their states', () => checkExamples(botsExamples))

test.each<[Partial<Routine>, string]>([
  [{}, 'Every day at 09:00 UTC'],
  [{ paused: true, last: 'Ran' }, 'Paused · Ran last time'],
  [{ last: 'Skipped, nobody was there' }, 'Every day at 09:00 UTC · Skipped last time, nobody was there'],
])('a routine %j reads "%s"', (own, line) => {
  expect(routineLine({ id: 'r', text: '', paused: false, time: '09:00', timeZone: 'UTC', ...own })).toBe(line)
})

test('a page that a bot published is a link only when it is one of the web', () => {
  const previews = [{ url: 'https://game.example.com' }, { url: 'javascript:alert(1)' }]
  const ways = { onRoutinePause: async () => {}, onRoutineDelete: async () => {} }
  const { host } = render(
    <BotProfileCard
      {...ways}
      id="b"
      name="Quip"
      prompt="Jokes"
      by="Mara"
      routines={[]}
      previews={previews}
      following={false}
    />,
  )
  expect(Array.from(host.querySelectorAll('a'), link => link.getAttribute('href'))).toEqual([previews[0]?.url, null])
})

test('sends nothing while one address is wrong, and tells whom it reached', async () => {
  const onInvite = vi.fn(async () => ({ sent: 0, skipped: 2 }))
  render(<BotInviteForm name="Quip" onInvite={onInvite} />)
  const send = page.getByRole('button', { name: 'Send' })
  const [first, second] = [page.getByLabelText("Friend's email 1"), page.getByLabelText("Friend's email 2")]
  await userEvent.fill(first, ' ')
  await expect.element(send).toBeDisabled()
  await userEvent.fill(first, 'sam@example.com ')
  await userEvent.fill(second, 'kim@example')
  await userEvent.click(send)
  await expect.element(page.getByRole('alert')).toHaveTextContent("kim@example doesn't look like an email.")
  expect(onInvite).not.toHaveBeenCalled()
  await userEvent.fill(second, 'kim@example.com')
  await userEvent.click(send)
  await expect
    .element(page.getByRole('status'))
    .toHaveTextContent("Nothing new to send. 2 people had this invitation already or couldn't be reached.")
  expect(onInvite).toHaveBeenCalledWith(['sam@example.com', 'kim@example.com'])
  await expect.element(first).toHaveValue('')
})
