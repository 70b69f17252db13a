import type { Entry, MemoryKind, Summary } from '#modules/memory/data.ts'
import { memoryKinds } from '#modules/memory/data.ts'
import type { CommandError } from '#src/records/commands/commands.ts'

export const memoryKindLabels = {
  user: 'About a person',
  feedback: 'How they like to work',
  project: 'The work',
  reference: 'A pointer',
} as const satisfies Record<MemoryKind, string>

export const isMemoryKind = (text: string): text is MemoryKind => memoryKinds.some(kind => kind === text)

/** How many entries an index takes. */
export const memoryIndexLimit = 200
const ALMOST_FULL = 160

/** Says when the index has little room left. */
export function memoryFillWord(count: number): string | undefined {
  if (count >= memoryIndexLimit) return 'Full'
  return count >= ALMOST_FULL ? 'Almost full' : undefined
}

/** What was written last comes first. */
export const sortMemoryEntries = (entries: readonly Summary[]): readonly Summary[] =>
  [...entries].sort((a, b) =>
    a.updatedAt === b.updatedAt ? b.name.localeCompare(a.name) : a.updatedAt < b.updatedAt ? 1 : -1,
  )

export type EntryFields = Pick<Entry, 'description' | 'type' | 'text'>

const KEPT = 'Your text is still here.'

/** Why an entry couldn't be added. */
export function memoryWriteProblem({ code, message }: Pick<CommandError, 'code' | 'message'>) {
  // The backend's plainest refusal says less than the sentence here.
  const own = message === 'Not allowed' ? '' : message
  switch (code) {
    case 'OVERTAKEN':
      return { title: 'Somebody else has just added an entry with this name', detail: KEPT }
    case 'INDEX_FULL':
      return {
        title: 'The index is full',
        detail: `${own || 'The index is full. Remove an entry before adding another.'} ${KEPT}`,
      }
    case 'FORBIDDEN':
    case 'DENIED':
      return {
        title: 'You can’t add entries here',
        detail: `${own || 'Changing this project’s memory takes a member who can write to it.'} ${KEPT}`,
      }
    case 'UNAUTHENTICATED':
      return { title: 'You’re signed out', detail: `Sign in again, then add the entry. ${KEPT}` }
    case 'INVALID_INPUT':
      return {
        title: 'The entry can’t be saved as written',
        detail: `${own || 'Check the name, the description and the text.'} ${KEPT}`,
      }
    default:
      return { title: 'Couldn’t add the entry', detail: `${KEPT} Try again in a moment.` }
  }
}
