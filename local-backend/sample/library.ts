import { file } from '#modules/file/contract.ts'
import { memory } from '#modules/memory/contract.ts'
import type { MemoryKind } from '#modules/memory/data.ts'
import { writeBytes } from '../files/stored-files.ts'
import type { Sample } from './parts.ts'
import type { Name } from './people.ts'

type SampleFile = {
  readonly name: string
  readonly type: string
  readonly by: Name
  readonly hoursAgo: number
  readonly text: string
}

const FILES: readonly SampleFile[] = [
  {
    name: 'harbour-day.md',
    type: 'text/markdown',
    by: 'lucia',
    hoursAgo: 26,
    text: `# Harbour day

214 finds logged on the wall, all of them without signal. 214 arrived.

- One photo came twice. Steps are on the card.
- Battery: 100 % to 71 % in four hours, with the map open.
- The cloud mark is easy to see in the sun. The dashed ring wasn’t.
`,
  },
  {
    name: 'sync-times.csv',
    type: 'text/csv',
    by: 'jonas',
    hoursAgo: 25,
    text: `finds,connection,seconds
50,wifi,0.8
50,3g,4.1
214,wifi,2.9
214,3g,17.6
`,
  },
  {
    name: 'not-sent-yet.svg',
    type: 'image/svg+xml',
    by: 'priya',
    hoursAgo: 20,
    text: `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 96 64" width="288" height="192"><path d="M26 52a16 16 0 0 1-1-32 22 22 0 0 1 43 5 14 14 0 0 1 1 27z" fill="#dbe9f1" stroke="#2f6f8f" stroke-width="4"/><path d="M48 46V30m-7 6 7-7 7 7" fill="none" stroke="#2f6f8f" stroke-width="4" stroke-linecap="round" stroke-linejoin="round"/></svg>
`,
  },
]

type SampleEntry = {
  readonly name: string
  readonly type: MemoryKind
  readonly by: Name
  readonly hoursAgo: number
  readonly description: string
  readonly text: string
}

const MEMORY: readonly SampleEntry[] = [
  {
    name: 'release-day',
    type: 'project',
    by: 'mara',
    hoursAgo: 51,
    description: 'When the offline release goes out, and what would stop it',
    text: 'Friday morning, to a tenth of the people first. If sync loses even one find, it waits a week.',
  },
  {
    name: 'small-pull-requests',
    type: 'feedback',
    by: 'jonas',
    hoursAgo: 200,
    description: 'How Jonas likes to review',
    text: 'At most three files and ten minutes. He reads the test first.',
  },
  {
    name: 'who-knows-the-map',
    type: 'user',
    by: 'mara',
    hoursAgo: 300,
    description: 'Whom to ask about drawing finds',
    text: 'Tom wrote the map layers. Priya decides how a mark looks.',
  },
  {
    name: 'sync-endpoint',
    type: 'reference',
    by: 'jonas',
    hoursAgo: 74,
    description: 'How the app sends finds',
    text: 'In batches of 50, with `after` from the last answer. The same batch may be sent again: every find carries its key.',
  },
]

/** The project's files, and what it remembers. */
export function fillLibrary({ call, change, projectId: placeId, idOf, hoursAgo }: Sample) {
  for (const { name, type, by, hoursAgo: hours, text } of FILES) {
    const at = hoursAgo(hours)
    const wanted = { placeId, name, contentType: type, size: Buffer.byteLength(text) }
    const { id } = call(idOf(by), file, 'begin', wanted, at).file
    change(context => writeBytes(context, id, text, type), at)
    call(idOf(by), file, 'complete', { placeId, id }, at)
  }
  for (const { by, hoursAgo: hours, ...entry } of MEMORY) {
    call(idOf(by), memory, 'write', { placeId, ...entry }, hoursAgo(hours))
  }
}
