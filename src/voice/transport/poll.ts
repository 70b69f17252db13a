import type { Stop } from '#src/lib/listeners.ts'

type Poll<Answer> = {
  readonly ask: () => Promise<Answer>
  readonly everyMs: number
  readonly onAnswer: (answer: Answer) => void
  readonly onError?: (error: unknown) => void
  /** Tells when to ask out of turn. */
  readonly news?: (listener: () => void) => Stop
}

/**
 * Asks now and then again and again, without waiting for slow answers. An answer that is older than the last one taken
 * is dropped: it would bring back what has changed since.
 */
export function poll<Answer>({ ask, everyMs, onAnswer, onError, news }: Poll<Answer>): Stop {
  let asked = 0
  let taken = 0
  let isOver = false
  const pass = async () => {
    const number = ++asked
    try {
      const answer = await ask()
      if (isOver || number < taken) return
      taken = number
      onAnswer(answer)
    } catch (error) {
      if (!isOver) onError?.(error)
    }
  }
  void pass()
  const timer = setInterval(() => void pass(), everyMs)
  const stopListening = news?.(() => void pass())
  return () => {
    isOver = true
    stopListening?.()
    clearInterval(timer)
  }
}
