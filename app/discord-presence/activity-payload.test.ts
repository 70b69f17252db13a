import { expect, test } from 'vitest'
import { discordActivity } from './activity-payload.ts'

const site = { download: 'https://backend.example/download' }
const server = 'Garden club'
const invite = 'https://backend.example/i/abc'
const since = 5

test.each([
  [{ kind: 'voice', server, channel: 'Lounge' }, 'In voice in Lounge', 'in Garden club'],
  [{ kind: 'voice', server }, 'In a call', 'in Garden club'],
  [{ kind: 'project', server, channel: 'shop' }, 'Building shop', 'in Garden club'],
  [{ kind: 'forum', server, channel: 'help' }, 'Reading #help', 'in Garden club'],
  [{ kind: 'text', server, channel: 'general' }, 'Chatting in #general', 'in Garden club'],
  [{ kind: 'text', server }, 'Chatting', 'in Garden club'],
  [{ kind: 'dm', server, channel: 'ann' }, 'Messaging a friend', undefined],
  [{ kind: 'home' }, 'Hanging out', undefined],
] as const)('%o', (activity, details, state) => {
  expect(discordActivity({ ...activity, since }, site)).toMatchObject({ details, state, timestamps: { start: 5 } })
})

test('friends can join with an invite, and get the application', () => {
  const long = 'x'.repeat(40)
  const labels = (activity: Parameters<typeof discordActivity>[0]) =>
    discordActivity(activity, site).buttons?.map(({ label }) => label)
  expect(labels({ kind: 'voice', server, invite, since })).toEqual(['Hop in the call', 'Get harborloom'])
  expect(labels({ kind: 'text', server: long, invite, since })?.[0]).toBe(`Join ${'x'.repeat(26)}…`)
  expect(labels({ kind: 'text', invite, since })).toEqual(['Get harborloom'])
})

test('what isn’t reached securely is left out', () => {
  const plain = { kind: 'text', server, icon: 'http://x/icon', invite: 'http://x/i/abc', since } as const
  expect(discordActivity(plain, { download: 'http://x/download' })).toMatchObject({
    details_url: undefined,
    assets: undefined,
    buttons: undefined,
  })
})
