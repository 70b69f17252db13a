import { change } from '#modules/change/contract.ts'
import type { Change } from '#modules/change/data.ts'
import { landChange, landedChanges } from '../places/landed-changes.ts'
import { newCommit } from '../places/repositories.ts'
import { defineHandlers, type AnyCaller, type Caller } from '../server/handlers.ts'

/** How many changes one answer lists. */
const PAGE = 200

export const changeModule = defineHandlers(change, {
  // No code lies here that could be merged. What threads land is part of their play.
  land({ branch }, { refuse }) {
    throw refuse(branch ? 'NO_REPOSITORY' : 'NO_BRANCH')
  },

  recordMerge: (landing, context) =>
    landOnce(landing, context, known => known.pullRequestUrl === landing.pullRequestUrl),
  recordPush: ({ beforeSha: parentSha, ...landing }, context) =>
    landOnce({ ...landing, parentSha, branch: landing.base }, context, known => known.sha === landing.sha),

  triage: landedChanges.update(),
  writeGuide: landedChanges.update(),

  claimIncident({ id, ...claim }, context) {
    const { userId: claimedBy, now: updatedAt, refuse } = context
    const known = landedChanges.get({ id }, context)
    if (known.state === 'reverted') throw refuse('ALREADY_REVERTED')
    const { incident } = known
    const isOpen = incident && incident.status !== 'resolved'
    if (isOpen && incident.claimedBy !== claimedBy) throw refuse('ALREADY_CLAIMED')
    if (!isOpen && claim.status !== 'investigating') throw refuse('INVALID_TRANSITION')
    return landedChanges.change(context, known, { incident: { ...claim, claimedBy, updatedAt } })
  },

  verify({ id, outcome, ...found }, context) {
    const known = landedChanges.get({ id }, context)
    if (known.state === 'reverted') throw context.refuse('ALREADY_REVERTED')
    return landedChanges.change(context, known, { ...found, state: outcome })
  },

  revert: landedChanges.move(({ reason }: { readonly reason?: string | undefined }, { userId, newId }) => ({
    revertSha: newCommit(newId()),
    revertReason: reason,
    revertedBy: userId,
  })),

  get: landedChanges.get,
  listForPlace: (input, context) => landedChanges.list({ limit: PAGE, ...input }, context),
  erase: landedChanges.remove,
})

type Landing = Omit<Parameters<typeof landChange>[1], 'landedBy'>

function landOnce(
  landing: Landing,
  context: AnyCaller & Caller<'ALREADY_LANDED'>,
  isSame: (known: Change) => boolean,
): Change {
  const { placeId } = landing
  landedChanges.check({ placeId }, context)
  const inPlace = [...landedChanges.rows(context.store).values()].filter(known => known.placeId === placeId)
  if (inPlace.some(isSame)) throw context.refuse('ALREADY_LANDED')
  return landChange(context, { ...landing, landedBy: context.userId })
}
