import { card } from '#modules/card/contract.ts'
import type { Card } from '#modules/card/data.ts'
import type { Sample } from './parts.ts'
import type { Name } from './people.ts'

type SampleCard = Partial<Pick<Card, 'body' | 'intent' | 'priority' | 'tags'>> & {
  readonly title: string
  readonly by: Name
  readonly hoursAgo: number
  readonly owner?: Name
  /** In days from now. */
  readonly dueIn?: number
  /** The column it has come to. A new card is open. */
  readonly moved?: 'begin' | 'block' | 'finish'
  readonly comments?: readonly (readonly [by: Name, text: string])[]
}

const CARDS: readonly SampleCard[] = [
  {
    title: 'Finds are kept without signal',
    by: 'mara',
    hoursAgo: 400,
    intent: 'Nobody loses a find, wherever they walk',
    priority: 'high',
    tags: ['sync'],
    owner: 'jonas',
    moved: 'finish',
  },
  { title: 'Draw 5,000 finds without a dropped frame', by: 'tom', hoursAgo: 300, owner: 'tom', moved: 'finish' },
  {
    title: 'Photos arrive once',
    by: 'lucia',
    hoursAgo: 3,
    body: 'Take a photo without signal, close the app, open it again, walk back into signal: it is stored twice.',
    intent: 'A photo keeps its key from the moment it is taken',
    priority: 'urgent',
    tags: ['sync', 'photos'],
    owner: 'tom',
    dueIn: 1,
    moved: 'begin',
    comments: [
      ['jonas', 'The key is made when the upload begins. It should be made with the photo.'],
      ['tom', 'Fixed, and up for review.'],
    ],
  },
  {
    title: 'Mark for a find that isn’t sent yet',
    by: 'priya',
    hoursAgo: 30,
    tags: ['design'],
    owner: 'priya',
    moved: 'begin',
    comments: [['mara', 'The cloud, as we said in #design.']],
  },
  {
    title: 'Store page with the new pictures',
    by: 'mara',
    hoursAgo: 90,
    body: 'Waits for the mark, which is in every picture.',
    priority: 'medium',
    owner: 'priya',
    dueIn: 4,
    moved: 'block',
  },
  {
    title: 'Ask before a large upload over mobile data',
    by: 'lucia',
    hoursAgo: 50,
    priority: 'medium',
    tags: ['sync'],
  },
  { title: 'Show the tide times next to a find', by: 'tom', hoursAgo: 110, priority: 'low', tags: ['map'] },
  { title: 'A map of its own for a school class', by: 'lucia', hoursAgo: 109, tags: ['map'] },
]

const DAY_HOURS = 24

export function fillBoard({ call, projectId, idOf, hoursAgo }: Sample) {
  for (const { by, hoursAgo: hours, owner, dueIn, moved, comments = [], ...fields } of CARDS) {
    const dueAt = dueIn && {
      dueAt: hoursAgo(-dueIn * DAY_HOURS)
        .toISOString()
        .slice(0, 10),
    }
    const owned = owner && { owner: { kind: 'person' as const, id: idOf(owner) } }
    const made = call(idOf(by), card, 'create', { projectId, ...fields, ...dueAt, ...owned }, hoursAgo(hours))
    const on = { projectId, id: made.id }
    for (const [index, [person, text]] of comments.entries()) {
      call(idOf(person), card, 'comment', { ...on, text }, hoursAgo(hours * (0.8 - index / 10)))
    }
    if (moved) call(idOf(owner ?? by), card, moved, on, hoursAgo(hours / 2))
  }
}
