import { beforeEach, expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { checkExamples } from '#design/testing/check-examples.tsx'
import { sampleMember } from '#modules/testing/sample-rows.ts'
import { renderWith } from '#src/backend/modules/testing/render-with.tsx'
import { toChatNativeMember } from '#src/places/directory/chat-member.ts'
import { fakeBackend } from '#src/records/testing/fake-backend.ts'
import { sampleWallet } from '../wallet/wallet.examples.tsx'
import { ServerSeats } from './server-seats.tsx'
import * as seatExamples from './seats.examples.tsx'

const AT = '2026-11-27T12:00:00.000Z'
const WALLET = 'server:s1'
beforeEach(() => localStorage.clear())

test('everybody can use them', () => checkExamples(seatExamples))

const button = (name: string) => page.getByRole('button', { name, exact: true })
const question = page.getByRole('alertdialog')

function show(given: { paid: number; holders: string[] }, place: 'people' | 'wallet' = 'wallet') {
  const grantOf = (subject: string) => ({
    scopeId: WALLET,
    object: WALLET,
    relation: 'seat',
    subject,
    grantedBy: 'me',
    grantedAt: AT,
  })
  const backend = fakeBackend({
    'billing.walletStatus': () => sampleWallet(WALLET, 0, given.paid),
    'billing.setSeats': ({ quantity }) => {
      const before = given.paid
      given.paid = Number(quantity)
      return { seats: given.paid, before, changed: true, paymentNeeded: true }
    },
    'capability.list': () => given.holders.map(id => grantOf(`user:${id}`)),
    'capability.grant': ({ subject }) => {
      given.holders.push(String(subject).replace('user:', ''))
      return grantOf(String(subject))
    },
  })
  const members = [
    toChatNativeMember(sampleMember('me', { owner: true })),
    toChatNativeMember(sampleMember('ana')),
    toChatNativeMember(sampleMember('bo', { seatAsked: AT })),
  ]
  const server = { _id: 's1', owner_id: 'me', kind: 'business', members } as const
  renderWith(backend, <ServerSeats server={server} viewerId="me" place={place} />, 'me')
  return () => backend.called().filter(name => name === 'billing.setSeats' || name === 'capability.grant')
}

test('whoever owns the server does everything without a seat', async () => {
  show({ paid: 1, holders: ['ana'] }, 'people')
  await expect.element(page.getByText(/^You have a seat/)).toBeVisible()
})

test('a seat that is free costs nothing', async () => {
  const changes = show({ paid: 3, holders: ['me', 'ana'] })
  await userEvent.click(button('Give seat'))
  await expect.element(question).toHaveTextContent("A paid seat is free, so there's no new charge.")
  await userEvent.click(question.getByRole('button', { name: 'Give seat' }))
  await expect.element(page.getByText('3 of 3 seats given')).toBeVisible()
  expect(changes()).toEqual(['capability.grant'])
})

test('nobody is charged for a seat that was said to be free', async () => {
  const given = { paid: 2, holders: ['me'] }
  const changes = show(given)
  await userEvent.click(button('Give seat'))
  await expect.element(question).toHaveTextContent("there's no new charge")
  given.holders.push('ana')
  await userEvent.click(question.getByRole('button', { name: 'Give seat' }))
  await expect.element(question).toHaveTextContent('Every seat is taken, so this adds one: 3 seats at $30 each.')
  expect(changes()).toEqual([])
  await userEvent.click(button('Add a seat and give it'))
  await expect.element(page.getByText('3 of 3 seats given')).toBeVisible()
  expect(changes()).toEqual(['billing.setSeats', 'capability.grant'])
})

test('a request that was turned down stays away', async () => {
  show({ paid: 1, holders: ['me'] })
  await userEvent.click(button('Turn down'))
  await expect.element(page.getByText('bo asked for a seat')).not.toBeInTheDocument()
  show({ paid: 1, holders: ['me'] })
  await expect.poll(() => page.getByText('1 of 1 seat given').elements()).toHaveLength(2)
  await expect.element(page.getByText('bo asked for a seat')).not.toBeInTheDocument()
})
