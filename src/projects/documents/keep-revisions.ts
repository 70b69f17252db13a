import { valueStore } from '#src/lib/value-store.ts'

/** How long nothing has to change before it is kept. */
const QUIET_MS = 1_500

type RevisionState = 'idle' | 'saving' | 'saved' | 'failed'

type KeepRevisionsProps = {
  readonly read: () => string
  /** Answers whether it was kept. */
  readonly send: (text: string) => Promise<boolean>
  /** Asked each time: what can't be sent now waits for `resume`. */
  readonly canSend: () => boolean
}

/** Keeps a text as a revision whenever its writers pause. */
export function keepRevisions({ read, send, canSend }: KeepRevisionsProps) {
  const state = valueStore<RevisionState>('idle')
  let kept: string | undefined
  let isPending = false
  let isSending = false
  let isStopped = false
  let timer: ReturnType<typeof setTimeout> | undefined

  async function save() {
    clearTimeout(timer)
    timer = undefined
    if (isSending || !canSend()) return
    isPending = false
    const text = read()
    if (text === kept) return
    isSending = true
    state.set('saving')
    const isKept = await send(text)
    isSending = false
    if (isKept) kept = text
    state.set(isKept ? 'saved' : 'failed')
    const hasMore = isPending && timer === undefined
    isPending ||= !isKept
    if (hasMore && !isStopped) void save()
  }
  return {
    state,
    /** What is stored already. */
    begin: (text: string) => void (kept ??= text),
    changed() {
      isPending = true
      if (state.get() === 'saved') state.set('idle')
      clearTimeout(timer)
      timer = setTimeout(() => void save(), QUIET_MS)
    },
    /** It can be sent again. */
    resume: () => {
      if (isPending && timer === undefined) void save()
    },
    /** Keeps what is written at once, and answers whether it is kept. */
    async keepNow(): Promise<boolean> {
      const text = read()
      if (text === kept) return true
      if (!canSend() || !(await send(text))) return false
      kept = text
      return true
    },
    /** Keeps the last words at once. */
    stop() {
      isStopped = true
      clearTimeout(timer)
      if (!isPending || !canSend()) return
      const text = read()
      if (text !== kept) void send(text)
    },
  }
}
