import type { Name } from './people.ts'

export type Line = {
  readonly by: Name
  readonly text: string
  /** Who reacted, by emoji. */
  readonly reactions?: Readonly<Record<string, readonly Name[]>>
  /** Answers the line that many lines before it. */
  readonly repliesBack?: number
  readonly pinned?: true
  readonly poll?: { readonly answers: readonly string[]; readonly votes: Readonly<Partial<Record<Name, number>>> }
  /** What was said in the thread under it. */
  readonly thread?: { readonly name: string; readonly lines: readonly Line[] }
}

/** A conversation that began so many hours ago. */
export type Talk = { readonly hoursAgo: number; readonly lines: readonly Line[] }

export type SampleChannel = {
  readonly name: string
  readonly kind?: 'voice' | 'forum'
  readonly category?: string
  readonly topic?: string
  /** Only these see it, beside the owner and the admins. */
  readonly onlyFor?: readonly Name[]
  readonly talks?: readonly Talk[]
}
