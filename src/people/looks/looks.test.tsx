import { expect, test } from 'vitest'
import { sampleBot, sampleMember } from '#modules/testing/sample-rows.ts'
import { renderWith } from '#src/backend/modules/testing/render-with.tsx'
import { fakeBackend } from '#src/records/testing/fake-backend.ts'
import { memberLook, mentionableLook } from './member-look.ts'
import { serverBots } from './use-server-bots.ts'
import { useWorkerAuthor, WorkersContext } from './worker-author.tsx'

const ana = { id: 'ana', name: 'ana', display: 'Ana Kos' }

test('a look shows what is worth showing now', () => {
  const now = Date.now()
  expect(memberLook({ ...ana, status: 'online', custom: 'Gone', customUntil: now })).toEqual({
    name: 'Ana Kos',
    initials: 'AK',
    tint: expect.stringMatching(/^var\(/),
  })
  const busy = memberLook(
    { ...ana, status: 'dnd', custom: 'Out', customUntil: now + 60_000 },
    { name: 'Bo', online: true },
  )
  expect(busy).toMatchObject({ name: 'Bo', initials: 'BO', status: 'dnd', custom: 'Out', online: true })
  expect(mentionableLook(ana)).toMatchObject({ id: 'ana', name: 'ana' })
})

test('workers write under the name of their model', () => {
  let author: ReturnType<typeof useWorkerAuthor> = () => undefined
  function Screen() {
    author = useWorkerAuthor()
    return null
  }
  renderWith(
    fakeBackend({ 'model.list': () => [] }),
    <WorkersContext value={new Map([['w1', { worker: 'coordinator', model: 'zeta/quick' }]])}>
      <Screen />
    </WorkersContext>,
  )
  expect(author('ana')).toBeUndefined()
  expect(author('w1')).toMatchObject({ name: 'Quick', worker: 'coordinator', spoken: 'Quick, in this project' })
  expect(author('w1', {})).toMatchObject({ name: 'Project', icon: undefined, spoken: 'Project, in this project' })
  expect(author('bot1', { helper: 'setup' })).not.toHaveProperty('worker')
  expect(author('bot1', { helper: 'thread', model: 'zeta/a', routing: { model: 'zeta/b' } })?.name).toBe('B')
})

test('a server’s bots are those in it and those of the viewer that belong there', () => {
  const bot = (id: string, placeId: string, alsoIn: string[] = []) => sampleBot(id, { name: `${id}!`, placeId, alsoIn })
  const own = [bot('home', 's1'), bot('joined', 'dm:d1', ['channel:c1']), bot('member', 'dm:d1'), bot('other', 'dm:d1')]
  const members = [sampleMember('member', { kind: 'bot' }), sampleMember('silent', { kind: 'bot', name: 'Silent' })]
  const places = new Set(['server:s1', 's1', 'channel:c1'])
  const { bots, botNames } = serverBots([bot('here', 'server:s1')], own, members, places)
  expect(bots?.map(({ id }) => id)).toEqual(['here', 'home', 'joined', 'member'])
  expect([botNames.get('silent'), botNames.get('member')]).toEqual(['Silent', 'member!'])
  expect(serverBots(undefined, undefined, members, places)).toMatchObject({ ready: false })
})
