import { randomId } from '#core/random-id.ts'
import { leadership } from './leadership.ts'

/** How long a window that wants to lead waits for an objection. */
const OBJECTION_MS = 200
/** How often a waiting window asks again: a leader that crashed says no farewell. */
const ASK_AGAIN_MS = 1_000

type Message = { readonly type: 'ask' | 'lead' | 'free'; readonly id: string }

/**
 * Agrees on a leader over a broadcast channel. Of two that ask or lead at once the smaller id stays, so for a
 * moment two may lead; only Web Locks rule that out.
 */
export function broadcastLeaderElection(name: string) {
  const { isLeader, announce, onLeadershipChange, forget } = leadership()
  const id = randomId()
  const channel = new BroadcastChannel(name)
  let wanted = false
  let disposed = false
  let timer: ReturnType<typeof setTimeout> | undefined
  let answer: ((leads: boolean) => void) | undefined
  let asking: Promise<boolean> | undefined

  const post = (type: Message['type']) => channel.postMessage({ type, id } satisfies Message)

  const ask = () =>
    (asking ??= new Promise<boolean>(resolve => {
      answer = resolve
      clearTimeout(timer)
      timer = setTimeout(() => end(true), OBJECTION_MS)
      post('ask')
    }))

  const end = (leads: boolean) => {
    clearTimeout(timer)
    if (leads) post('lead')
    else if (wanted) timer = setTimeout(() => void ask(), ASK_AGAIN_MS)
    announce(leads)
    answer?.(leads)
    answer = asking = undefined
  }

  channel.onmessage = ({ data: { type, id: other } }: MessageEvent<Message>) => {
    if (type === 'free') {
      if (wanted && !isLeader()) void ask()
    } else if (isLeader() && (type === 'ask' || id < other)) {
      post('lead')
    } else if (isLeader() || (asking && (type === 'lead' || other < id))) {
      end(false)
    }
  }

  const releaseLeadership = () => {
    wanted = false
    if (isLeader()) post('free')
    end(false)
  }

  return {
    isLeader,
    onLeadershipChange,
    releaseLeadership,
    async requestLeadership() {
      if (disposed) return false
      wanted = true
      return isLeader() || ask()
    },
    dispose() {
      disposed = true
      releaseLeadership()
      forget()
      channel.close()
    },
  }
}
