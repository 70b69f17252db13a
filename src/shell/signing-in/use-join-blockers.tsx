import { type ReactNode, Suspense, useState } from 'react'
import { awaitPlace } from '#src/host/arrival.ts'
import { errorCodeOf } from '#src/lib/error-code.ts'
import { lateScreen } from '#design/states/late-screen.tsx'

// Few joins ask for anything.
const ServerRulesDialog = lateScreen(async () => (await import('../joining/server-rules-dialog.tsx')).ServerRulesDialog)
const ClaimAccountDialog = lateScreen(async () => (await import('./claim-account-dialog.tsx')).ClaimAccountDialog)
const VerifyEmailDialog = lateScreen(async () => (await import('./verify-email-dialog.tsx')).VerifyEmailDialog)

export type Joined = { readonly serverId: string }
type Attempt<Answer> = (acceptRules?: boolean) => Promise<Answer>
/** Runs a join. It may ask the person for something first, and answers nothing when they back out. */
export type RunJoin = <Answer extends Joined>(attempt: Attempt<Answer>) => Promise<Answer | undefined>

/** What a person has to do before they may join. */
export type JoinBlocker =
  | { readonly kind: 'claim' | 'verify'; readonly retry: () => void; readonly cancel: () => void }
  | {
      readonly kind: 'rules'
      /** The server's. */
      readonly name: string
      readonly rules: string
      readonly accept: () => void
      readonly cancel: () => void
    }

const BLOCKERS = {
  NEEDS_CLAIM: 'claim',
  ACCOUNT_NOT_CLAIMED: 'claim',
  NEEDS_VERIFIED_EMAIL: 'verify',
  NEEDS_RULES: 'rules',
} as const

/** Joins servers that ask for something first: `element` asks, and then the join runs again. */
export function useJoinBlockers(serverName = 'This server'): { readonly run: RunJoin; readonly element: ReactNode } {
  const [blocker, setBlocker] = useState<JoinBlocker>()

  /** Whether the person has done what keeps them out. */
  const ask = (kind: JoinBlocker['kind'], error: Error) =>
    new Promise<boolean>(resolve => {
      const answer = (isDone: boolean) => () => {
        setBlocker(undefined)
        resolve(isDone)
      }
      const [goOn, cancel] = [answer(true), answer(false)]
      setBlocker(
        kind === 'rules'
          ? { kind, name: serverName, rules: rulesIn(error.message), accept: goOn, cancel }
          : { kind, retry: goOn, cancel },
      )
    })

  const run: RunJoin = async attempt => {
    let hasAccepted: true | undefined
    for (;;) {
      try {
        const joining = attempt(hasAccepted)
        awaitPlace(joining)
        return await joining
      } catch (error) {
        const kind = blockerOf(error)
        if (!kind || !(error instanceof Error)) throw error
        if (!(await ask(kind, error))) return undefined
        if (kind === 'rules') hasAccepted = true
      }
    }
  }

  return {
    run,
    element: blocker && (
      <Suspense>
        <BlockerDialog {...blocker} />
      </Suspense>
    ),
  }
}

const blockerOf = (error: unknown) => {
  const code = errorCodeOf(error)
  return Object.entries(BLOCKERS).find(([known]) => known === code)?.[1]
}

/** The refusal tells them after a first paragraph of its own. */
const rulesIn = (message: string) => message.split('\n\n').slice(1).join('\n\n')

function BlockerDialog(blocker: JoinBlocker) {
  switch (blocker.kind) {
    case 'claim':
      return <ClaimAccountDialog onClaimed={blocker.retry} onClose={blocker.cancel} />
    case 'verify':
      return <VerifyEmailDialog email="" onVerified={blocker.retry} onClose={blocker.cancel} />
    case 'rules':
      return (
        <ServerRulesDialog
          serverName={blocker.name}
          rules={blocker.rules}
          onAccept={blocker.accept}
          onClose={blocker.cancel}
        />
      )
  }
}
