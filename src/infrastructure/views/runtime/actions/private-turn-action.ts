import { z } from '#core/zod.ts'
import { fingerprint, nodeId } from '#modules/infrastructure/fields.ts'
import { TURN_LOOKUP } from '../../format/action-issues.ts'
import type { RelayObservation, TurnKeyRef } from '../turn-key.ts'
import { cancellable, lookedUpItem } from './looked-up-item.ts'
import type { OpenView, Pressed } from './open-view.ts'
import { readAs } from './read-as.ts'

const keyInput = z.strictObject({ keyId: z.string(), expectedFingerprint: z.string() })
const turnKey = z.object({ keyId: z.string(), fingerprint: z.string(), assigned: z.boolean() })
const turnKeyRef = z.strictObject({
  nodeId,
  keyId: z.string().regex(/^[a-f0-9]{32}$/),
  expectedFingerprint: fingerprint,
})
const MAX_SECRET = 1024

/** Assigns, clears or checks the relay key that a person has looked up. Agents can't. */
export async function runTurnAction(open: OpenView, pressed: Pressed): Promise<void> {
  const { baseline, key, isAssigned } = checkTurnTarget(open, pressed)
  const say = (text: string) => open.state.change({ notice: { text, isError: false } })
  await cancellable(open, baseline, async (signal, isCurrent) => {
    if (pressed.action.client === 'turn-check') {
      const { onTurnCheck } = open.host().gateway
      if (!isAssigned || !onTurnCheck) {
        throw new Error('Assign this existing key to the project before checking its relay.')
      }
      const observation = await onTurnCheck(key, signal, sentence => !signal.aborted && say(sentence))
      if (signal.aborted) return
      if (!isCurrent()) throw new Error('The TURN key selection changed. The check ended.')
      say(relayReportText(observation))
      return
    }
    await assign(open, pressed, key, signal)
    if (signal.aborted) return
    if (!isCurrent()) throw new Error('The assignment may have changed. Reload the key.')
    await open.readings.refresh(pressed.source.id)
    open.form.reset()
    say(
      pressed.action.client === 'turn-assign'
        ? 'Existing key assigned to this project and connection. The secret and relay are unverified; use Check relay for a client observation.'
        : 'Local TURN use cleared. The provider key and previously issued credentials were not deleted.',
    )
  })
}

function checkTurnTarget(open: OpenView, pressed: Pressed) {
  if (pressed.byAgent || open.host().readOnly) {
    throw new Error('A person with current project access must start this private TURN action directly.')
  }
  const baseline = lookedUpItem(open, pressed, TURN_LOOKUP)
  if (!baseline) throw new Error('Look up the selected TURN key before continuing.')
  const found = readAs(turnKey, baseline.data)
  const { keyId, expectedFingerprint } = readAs(keyInput, pressed.input)
  if (keyId !== found.keyId || expectedFingerprint !== found.fingerprint) {
    throw new Error('The TURN key selection changed. Look it up again.')
  }
  const key: TurnKeyRef = readAs(turnKeyRef, { nodeId: pressed.source.nodeId, keyId, expectedFingerprint })
  return { baseline, key, isAssigned: found.assigned }
}

async function assign(open: OpenView, { action, secret }: Pressed, key: TurnKeyRef, signal: AbortSignal) {
  const { onTurnAssign } = open.host().gateway
  if (!onTurnAssign) throw new Error('Private TURN assignment is unavailable.')
  if (action.client === 'turn-clear') return onTurnAssign(key, undefined, signal)
  if (typeof secret !== 'string' || secret.length === 0 || secret.length > MAX_SECRET) {
    throw new Error('Enter the secret of this TURN key. It has at most 1,024 characters.')
  }
  return onTurnAssign(key, secret, signal)
}

/** Says what this computer saw, and no more. */
const relayReportText = ({ observedAt, sentBytes, receivedBytes, cleanup }: RelayObservation): string =>
  `This client exchanged matching synthetic data through selected relay pairs at ${new Date(observedAt).toISOString()}: ${sentBytes} bytes sent and ${receivedBytes} bytes received. ${cleanupTexts[cleanup]} This is a client observation, not provider health.`

const cleanupTexts = {
  'revocation-accepted': 'Credential revocation was accepted; existing allocations may last until expiry.',
  'expiry-only': 'Local connections closed. Credentials expire within 60 seconds of issuance.',
  unknown:
    'Local connections closed; provider cleanup could not be confirmed. Credentials expire within 60 seconds of issuance.',
} as const
