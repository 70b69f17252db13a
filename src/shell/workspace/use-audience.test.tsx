import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { sampleMember, sampleServer } from '#modules/testing/sample-rows.ts'
import { renderWith } from '#src/backend/modules/testing/render-with.tsx'
import { toChatNativeMember } from '#src/places/directory/chat-member.ts'
import { toChatNativeServer } from '#src/places/directory/chat-server.ts'
import { fakeBackend } from '#src/records/testing/fake-backend.ts'
import { useAudience } from './use-audience.ts'

const members = [
  sampleMember('owner', { owner: true }),
  sampleMember('admin', { roles: ['admin'] }),
  sampleMember('moderator', { roles: ['moderator'] }),
  sampleMember('picked'),
  sampleMember('other'),
]
const server = {
  ...toChatNativeServer(sampleServer('s1')),
  channels: [],
  can: [],
  members: members.map(member => ({ ...toChatNativeMember(member), name: member.memberId })),
}
const Audience = ({ isPrivate }: { readonly isPrivate: boolean }) => {
  const channel = { _id: 'c1', server_id: 's1', name: 'hiring', type: 'text', private: isPrivate } as const
  return <p>{useAudience(server, channel).map(({ name }) => `${name} `)}</p>
}

test.each([
  [true, 'owner admin moderator picked'],
  [false, 'owner admin moderator picked other'],
])('a channel that is private: %s is seen by %s', async (isPrivate, seen) => {
  const subjects = ['user:picked', 'server:s1#moderator']
  const given = { grantedBy: 'owner', grantedAt: '2026-11-27T12:05:00.000Z' }
  const backend = fakeBackend({
    'capability.list': input => subjects.map(subject => ({ ...input, ...given, subject })),
  })
  renderWith(backend, <Audience isPrivate={isPrivate} />)
  await expect.element(page.getByText(seen, { exact: true })).toBeInTheDocument()
})
