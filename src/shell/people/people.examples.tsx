import { memberLook } from '#src/people/looks/member-look.ts'
import { MembersList } from './members-list.tsx'
import type { MemberRow } from './people-rows.ts'
import { PersonCard } from './person-card.tsx'
import { ProjectPeople } from './project-people.tsx'

const nothing = () => {}
const person = (name: string, extra = {}): MemberRow => ({ ...memberLook({ id: name, name }, extra), id: name })

export const members: readonly MemberRow[] = [
  { ...person('Mara Lindqvist', { online: true }), card: <p>Mara’s card</p> },
  person('Tom Okafor', { online: true, status: 'idle', custom: 'Back at two, or maybe three if the ferry is late' }),
  person('Jonas Weber'),
  { name: 'Scout', bot: true, seed: 'scout', kind: 'staying', note: 'Answers questions about our releases' },
  { name: 'Tide', bot: true, seed: 'tide', mood: 'thinking', kind: 'quick', note: 'Working' },
]
const ways = {
  onMember: nothing,
  onSetupBot: nothing,
  onAddPeople: nothing,
  yourBots: [{ id: 'b1', name: 'Forecast', job: 'Reads the weather every morning' }],
  onAddBot: nothing,
}
const card = {
  id: 'ana',
  person: { id: 'ana', name: 'ana', display: 'Ana Kos' },
  isMe: false,
  online: true,
  inServer: true,
  owner: false,
  blocked: false,
  member: { joined: Date.UTC(2026, 2, 4), role: 'admin', roles: ['admin'] },
  follow: { start: nothing, stop: nothing },
  onMessage: nothing,
  onToggleBlock: nothing,
} as const

export const examples = {
  'the people of a place': (
    <div style={{ height: 480, width: 248 }}>
      <MembersList {...ways} members={members} />
    </div>
  ),
  'nobody but a way to make a bot': (
    <div style={{ height: 140, width: 248 }}>
      <MembersList members={[]} onSetupBot={nothing} />
    </div>
  ),
  'in a project': (
    // Its name says what it opens: the letters in it are pictures.
    <div data-preview="named">
      <ProjectPeople {...ways} members={members} faces={2} />
    </div>
  ),
  'somebody’s card': <PersonCard {...card} />,
}
