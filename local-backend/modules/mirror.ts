import { parseRepositoryKey } from '#modules/git-host/repository-key.ts'
import { mirror } from '#modules/mirror/contract.ts'
import type { Branch, Mirror } from '#modules/mirror/data.ts'
import { definePlay } from '../actors/plays.ts'
import { keepOwnCode } from '../places/bindings.ts'
import { lastMatch, mirrors, settle } from '../places/mirrors.ts'
import { checkRepository, newCommit, repositoryOf, type Repository } from '../places/repositories.ts'
import { checkScope, seesScope } from '../places/scopes.ts'
import { workThreads } from '../places/work-threads.ts'
import { defineHandlers, type AnyCaller, type Caller } from '../server/handlers.ts'
import type { Store } from '../server/store.ts'

/** How long the copying of a repository is played to take. */
const COPYING_MS = 2500

export const mirrorModule = defineHandlers(mirror, {
  link({ placeId, ours, theirs }, context) {
    const known = mirrors.getIfAny({ placeId }, context)
    if (known && known.state !== 'closed') throw context.refuse('ALREADY_LINKED')
    for (const side of [ours, theirs]) checkRepository(context, side)
    return mirrors.make(context, { placeId, ours, theirs, branches: [], tagsRefused: [], linkedBy: context.userId })
  },

  sync(input, context) {
    const known = picked(input, context)
    if (known.state !== 'on') return known
    copying.begin(context, known.placeId, { placeId: known.placeId })
    const branches = allBranches(context.store, known).map(branch => startCopy(context.store, branch))
    return mirrors.change(context, known, { branches })
  },

  pause: mirrors.move(),
  resume: mirrors.move(),
  unlink: mirrors.move(({ placeId }: { placeId: string }, context) => {
    // What was copied stays the project's.
    keepOwnCode(context, placeId, context.userId)
    return { unlinkedBy: context.userId }
  }),

  hasCode({ placeId, repository }, context) {
    const { store, userId, refuse } = context
    checkScope(context, placeId)
    const known = codeAt(store, repository)
    const via = parseRepositoryKey(repository)?.via
    if (!known || !seesScope(store, userId, `server:${via}`)) throw refuse('HOST_REFUSED')
    return { hasCode: known.branches.length > 0 }
  },

  lost(input, context) {
    const { pause } = changedOnBoth(input, context)
    const own = theirBranch(context.store, picked(input, context), input.branch)?.own ?? []
    return { tip: pause?.theirs ?? '', count: own.length, titles: own.slice(0, 5) }
  },

  bringIn(input, context) {
    const { name, pause } = changedOnBoth(input, context)
    return { staged: `from-github/${name}`, tip: pause?.theirs ?? '' }
  },

  overwrite(input, context) {
    const { pause } = changedOnBoth(input, context)
    if (pause?.theirs !== input.over) throw context.refuse('MOVED')
    return settle(context, picked(input, context), input.branch, pause.ours)
  },

  answer(input, context) {
    const known = picked(input, context)
    const branch = known.branches.find(({ name }) => name === input.branch)
    if (!branch?.pause?.reason.startsWith('removed')) throw context.refuse('NO_QUESTION')
    if (input.choice === 'putBack') return settle(context, known, branch.name, branch.agreed)
    return mirrors.change(context, known, { branches: known.branches.filter(other => other !== branch) })
  },

  working({ threadId, ...input }, context) {
    const known = picked(input, context)
    const branches = known.branches.map(branch =>
      branch.name === input.branch && branch.pause
        ? { ...branch, pause: { ...branch.pause, thread: threadId } }
        : branch,
    )
    if (!known.branches.some(({ name, pause }) => name === input.branch && pause)) throw context.refuse('NOT_PAUSED')
    return mirrors.change(context, known, { branches })
  },

  get: mirrors.getIfAny,
  listForPlace: mirrors.list,
  remove: mirrors.remove,
})

type Picked = { readonly placeId: string; readonly id?: string | undefined; readonly theirs?: string | undefined }

function picked({ placeId, id, theirs }: Picked, context: AnyCaller & Caller): Mirror {
  const known = mirrors.get({ placeId }, context)
  if ((id ?? known.id) !== known.id || (theirs ?? known.theirs) !== known.theirs) throw context.refuse('NOT_FOUND')
  return known
}

function changedOnBoth(
  input: Picked & { readonly branch: string },
  context: AnyCaller & Caller<'NOT_FOUND' | 'NOT_PAUSED'>,
) {
  const branch = picked(input, context).branches.find(({ name }) => name === input.branch)
  if (branch?.pause?.reason !== 'bothChanged') throw context.refuse('NOT_PAUSED')
  return branch
}

/** Those that the mirror follows, and those that are new on GitHub. */
function allBranches(store: Store, { theirs, branches }: Mirror): Branch[] {
  const there = codeAt(store, theirs)?.branches ?? []
  const fresh = there.filter(({ name }) => !branches.some(branch => branch.name === name))
  return [...branches, ...fresh.map(({ name, tip }): Branch => ({ name, state: 'copying', agreed: tip }))]
}

/** A paused branch waits for a person, or for the thread that merges it. */
function startCopy(store: Store, { pause, ...branch }: Branch): Branch {
  const merging = pause?.thread && workThreads.rows(store).get(pause.thread)?.state
  return pause && merging !== 'done' ? { ...branch, pause } : { ...branch, state: 'copying' }
}

const copying = definePlay('mirror', ({ placeId }: { placeId: string }) => [
  {
    afterMs: COPYING_MS,
    run(context) {
      const known = mirrors.rows(context.store).get(placeId)
      if (known?.state !== 'on') return
      const branches = known.branches.map((branch): Branch =>
        branch.state === 'copying'
          ? { agreed: newCommit(context.newId()), ...branch, state: 'inStep', matchedAt: context.now }
          : branch,
      )
      mirrors.change(context, known, { branches, matchedAt: lastMatch(known, branches, context.now) }, 'synced')
    },
  },
])

function codeAt(store: Store, key: string): Repository | undefined {
  const { name = '', via } = parseRepositoryKey(key) ?? {}
  return repositoryOf(store, via, name)
}

const theirBranch = (store: Store, { theirs }: Mirror, name: string) =>
  codeAt(store, theirs)?.branches.find(branch => branch.name === name)
