import { useCallback, useState } from 'react'
import { z } from '#core/zod.ts'
import { parseJson } from '#src/lib/parse-json.ts'
import { readStored, store } from '#src/lib/stored-text.ts'
import { useSame } from './use-same.ts'
import type { WelcomeSteps } from './workspace-state.ts'

const steps = z.array(z.string())
const keyOf = (serverId: string) => `welcome-steps:${serverId}`

function readSteps(serverId: string | undefined): readonly string[] {
  if (serverId === undefined) return []
  return steps.safeParse(parseJson(readStored(keyOf(serverId)) ?? '')).data ?? []
}

/** What the person has done of the steps that a new server proposes. */
export function useWelcomeSteps(serverId: string | undefined): WelcomeSteps {
  const [known, setKnown] = useState(() => ({ serverId, done: readSteps(serverId) }))
  const current = known.serverId === serverId ? known : { serverId, done: readSteps(serverId) }
  if (current !== known) setKnown(current)
  const mark = useCallback(
    (step: string) => {
      const before = readSteps(serverId)
      if (serverId === undefined || before.includes(step)) return
      const done = [...before, step]
      store(keyOf(serverId), JSON.stringify(done))
      setKnown({ serverId, done })
    },
    [serverId],
  )
  return useSame({ done: current.done, mark })
}
