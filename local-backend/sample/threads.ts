import type { Thread } from '#modules/thread/data.ts'
import type { Name } from './people.ts'

/** What a person says, what the session says, or a tool that it uses. */
export type Line = readonly [by: Name, text: string] | string | { readonly tool: string; readonly error?: string }

export type SampleThread = {
  readonly title: string
  readonly by: Name
  readonly hoursAgo: number
  readonly brief: string
  readonly lines: readonly Line[]
  readonly state: Thread['state']
  /** In hours from now. */
  readonly aside?: number
  /** The thread before it in the list asked it something on the side. */
  readonly isSideQuestion?: true
  readonly card?: string
  readonly pullRequest?: readonly [number: number, standing: 'open' | 'merged' | 'conflicted']
  readonly made?: readonly [title: string, text: string]
}

export const threads: readonly SampleThread[] = [
  {
    title: 'Keep finds without signal',
    by: 'mara',
    hoursAgo: 170,
    brief: 'A find that is made without signal has to be there when the phone is back, whatever happens in between.',
    lines: [
      { tool: 'memory.list' },
      'I keep every find on the phone first, and send it when the phone says that it is online.',
      ['jonas', 'Also when the app was closed meanwhile?'],
      'Yes. What waits lies on the disk, not in memory.',
      { tool: 'output.attach' },
      { tool: 'pullRequest.open' },
      'It’s merged, so I’m done here.',
    ],
    state: 'done',
    card: 'Finds are kept without signal',
    pullRequest: [41, 'merged'],
    made: [
      'How finds are kept',
      'A find is written to the phone first. It is sent in batches of 50, each with the key it got when it was made, so nothing arrives twice.',
    ],
  },
  {
    title: 'Give a photo back its key when it is turned',
    by: 'tom',
    hoursAgo: 3,
    brief: 'A photo gets its key when it is taken now. Turning it makes a new one, so it still arrives twice.',
    lines: [
      { tool: 'card.get' },
      { tool: 'web.search', error: 'TIMEOUT' },
      { tool: 'web.search' },
      'Turning writes a new photo and throws the old one away. I hand the key on from the old one to the new one.',
      ['tom', 'Please add Lucia’s case as a test.'],
      { tool: 'pullRequest.open' },
      'Done: the test turns a photo and closes the app before it is sent. The pull request is open.',
    ],
    state: 'ready',
    card: 'Photos arrive once',
    pullRequest: [46, 'open'],
  },
  {
    title: 'Do photos lose their place when they are edited?',
    by: 'tom',
    hoursAgo: 2.5,
    brief: 'Do photos lose their place when they are edited?',
    lines: [{ tool: 'memory.search' }, 'No. The place is copied from the original before the edited photo is stored.'],
    state: 'done',
    isSideQuestion: true,
  },
  {
    title: 'Draw the mark for finds that aren’t sent yet',
    by: 'priya',
    hoursAgo: 4,
    brief: 'The small cloud won. It has to be readable on the map in bright sun.',
    lines: [
      { tool: 'file.list' },
      'The cloud is lost on light sand. I can give it an edge, or make it larger.',
      { tool: 'ask.ask' },
    ],
    state: 'waiting',
    card: 'Mark for a find that isn’t sent yet',
  },
  {
    title: 'Measure how long a sync takes on a bad connection',
    by: 'jonas',
    hoursAgo: 0.4,
    brief: 'Use the slowest profile, with a break every ten seconds.',
    lines: [
      ['jonas', 'Start with 50 finds, then 500.'],
      'With 50 finds it takes 41 seconds, and nothing is sent twice. Now the 500.',
      { tool: 'environment.get' },
    ],
    state: 'working',
  },
  {
    title: 'Shorten the names on the map',
    by: 'lucia',
    hoursAgo: 52,
    brief: 'Long names of beaches cover each other.',
    lines: [
      { tool: 'pullRequest.open' },
      'Names are cut at the second word now. Somebody else changed the same lines, so it can’t be merged yet.',
    ],
    state: 'ready',
    pullRequest: [43, 'conflicted'],
    aside: 40,
  },
  {
    title: 'Read the tide tables of the harbour office',
    by: 'lucia',
    hoursAgo: 28,
    brief: 'Their site has a table for each month.',
    lines: [
      { tool: 'web.fetch', error: 'UNREACHABLE' },
      'Their site answers only from within the harbour’s network, so I can’t read it.',
    ],
    state: 'failed',
    card: 'Show the tide times next to a find',
  },
  {
    title: 'Try a darker map at night',
    by: 'priya',
    hoursAgo: 75,
    brief: 'Only a sketch, to see whether it is worth it.',
    lines: ['I begin with the colours of the water.', ['priya', 'Let’s leave this until after the release.']],
    state: 'stopped',
  },
]
