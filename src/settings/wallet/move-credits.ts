import { randomId } from '#core/random-id.ts'
import { isRefusal } from '#frontend/live/rpc-error.ts'
import type { WalletView } from '#modules/billing/data.ts'
import type { RunningCommand } from '#src/records/commands/commands.ts'

type Move = { readonly from: string; readonly to: string; readonly amountMicros: number }
type Adds = WalletView['adds']
type Send = (
  input: Move & { readonly transferId: string },
  options: { readonly requestId: string; readonly direct: true },
) => Pick<RunningCommand, 'result'>

/** Moves that nobody answered, by what was asked for. They may have gone through, and they are final. */
const unanswered = new Map<string, string>()

/**
 * Moves credits once, however often it is pressed until an answer comes. Where none does, what came into the wallet
 * may tell.
 */
export async function moveCredits(send: Send, readAdds: () => Promise<Adds>, move: Move): Promise<void> {
  const asked = JSON.stringify([move.from, move.to, move.amountMicros])
  const transferId = unanswered.get(asked) ?? randomId()
  unanswered.set(asked, transferId)
  const answer = await send({ ...move, transferId }, { requestId: `move:${transferId}`, direct: true }).result
  if (answer.ok || isRefusal(answer.error)) unanswered.delete(asked)
  if (answer.ok) return
  const adds = isRefusal(answer.error) ? [] : await readAdds().catch(() => []) // still no connection
  if (!takeArrivedMoves(adds)) throw answer.error
}

/**
 * Whether the wallet shows that one of them went through. Whoever asks has to tell the person: from then on the same
 * amount is another move.
 */
export function takeArrivedMoves(adds: Adds): boolean {
  const shown = new Set(adds.map(({ eventId }) => eventId))
  const arrived = [...unanswered].filter(([, transferId]) => shown.has(transferId))
  for (const [asked] of arrived) unanswered.delete(asked)
  return arrived.length > 0
}
