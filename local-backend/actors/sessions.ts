import { uploadOf } from '../places/messages.ts'
import { uploads } from '../places/uploads.ts'
import type { Change } from '../server/change.ts'
import type { Store } from '../server/store.ts'
import { growing } from './bot-speech.ts'
import type { Step } from './plays.ts'

export type SessionFile = {
  readonly key: string
  readonly name: string
  readonly type: string
  readonly size: number
  readonly width?: number | undefined
  readonly height?: number | undefined
}

/** One thing that happened in a session: the run of a thread, of a project's coordinator or of a bot's setup. */
export type SessionLine = {
  readonly type: 'delta' | 'text' | 'message' | 'call' | 'failed' | 'idle' | 'stopped'
  readonly text?: string
  readonly by?: string
  readonly messageId?: string
  readonly tool?: string
  readonly ok?: boolean
  readonly error?: string
  readonly files?: readonly SessionFile[]
}

export type StoredLine = SessionLine & { readonly at: string }

/** What people sent along, with what is known of it. */
export const filesOf = (store: Store, sent: readonly Omit<SessionFile, 'type' | 'size'>[]): readonly SessionFile[] =>
  sent.flatMap(file => {
    const upload = uploads(store).get(uploadOf(file.key))
    return upload ? { ...file, type: upload.type, size: upload.size } : []
  })

const pathOf = (session: string) => `/streams/session/${encodeURIComponent(session)}`

export const write = ({ store, now }: Change, session: string, line: SessionLine) =>
  store.append(pathOf(session), { ...line, at: now })

/** Says something at once, without having worked on it. */
export function sayOnce(change: Change, session: string, text: string) {
  write(change, session, { type: 'text', text })
  write(change, session, { type: 'idle' })
}

/** The lines from a number on. Those that are no longer kept are empty, so that the reader's count stays right. */
export function linesFrom(store: Store, session: string, from: number): readonly unknown[] {
  const { first, items } = store.stream(pathOf(session))
  const lost = Array.from({ length: Math.max(0, first - from) }, () => ({}))
  return [...lost, ...items.slice(Math.max(0, from - first))]
}

/** Whether a message is there already: whoever got no answer sends it again. */
export const hasMessage = (store: Store, session: string, messageId: string) =>
  store.stream(pathOf(session)).items.some(line => (line as SessionLine).messageId === messageId)

/** What somebody does in a session: say something, use a tool, or change something, each after a moment. */
export type Beat =
  | { readonly say: string }
  | { readonly tool: string; readonly error?: string }
  | { readonly run: (change: Change) => unknown }

const WRITING_MS = 120
const WORKING_MS = 800

type Acting = {
  readonly session: string
  /** The play ends without a word as soon as this is false. */
  readonly goesOn: (change: Change) => boolean
  readonly beats: readonly Beat[]
  /** What comes of it. */
  readonly last?: (change: Change) => void
}

export function stepsOf({ session, goesOn, beats, last }: Acting): readonly Step[] {
  const steps = beats.flatMap((beat): Step[] => {
    if ('run' in beat) return [{ afterMs: 0, run: beat.run }]
    if ('say' in beat) return writingSteps(session, beat.say)
    const line = { type: 'call', tool: beat.tool, ok: !beat.error, ...(beat.error && { error: beat.error }) } as const
    return [{ afterMs: WORKING_MS, run: change => write(change, session, line) }]
  })
  const end: Step = {
    afterMs: 0,
    run(change) {
      write(change, session, { type: 'idle' })
      last?.(change)
    },
  }
  return [...steps, end].map(({ afterMs, run }) => ({ afterMs, run: change => goesOn(change) && run(change) }))
}

const writingSteps = (session: string, whole: string): Step[] =>
  growing(whole).map((text, index) => ({
    afterMs: index === 0 ? WORKING_MS : WRITING_MS,
    run: change => write(change, session, { type: text === whole ? 'text' : 'delta', text }),
  }))
