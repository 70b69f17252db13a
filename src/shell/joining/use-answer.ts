import { useReducer, useState } from 'react'
import { useKeepTrying } from '#src/backend/backend.ts'
import { useDepsEffect } from '#src/lib/use-effects.ts'

type Asked<Answer> = {
  readonly question: string
  readonly tries: number
  readonly answer?: Answer
  readonly hasFailed?: true
}

/** Asks until there is an answer: a lost connection says nothing about what was asked for. Without a question it waits. */
export function useAnswer<Answer>(question: string, ask: (signal: AbortSignal) => Promise<Answer>): Answer | undefined {
  const [asked, setAsked] = useState<Asked<Answer>>()
  const [tries, tryAgain] = useReducer((count: number) => count + 1, 0)
  const own = asked?.question === question ? asked : undefined
  useKeepTrying(own?.hasFailed ?? false, () => {
    if (own?.tries === tries) tryAgain()
  })
  useDepsEffect([question, tries], () => {
    if (!question) return undefined
    const controller = new AbortController()
    const hear = (result: Pick<Asked<Answer>, 'answer' | 'hasFailed'>) => {
      if (!controller.signal.aborted) setAsked({ question, tries, ...result })
    }
    ask(controller.signal).then(
      answer => hear({ answer }),
      () => hear({ hasFailed: true }),
    )
    return () => controller.abort()
  })
  return own?.answer
}
