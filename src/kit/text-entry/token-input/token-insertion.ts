import { tell } from '#kit/collections/announcer.ts'
import type { ChangeReason } from '#kit/core/state/change-source.ts'
import { caretAt, type TextRange } from '../editor-adapter.ts'
import type { TokenCommits } from './token-commits.ts'
import type { DescribeToken } from './token-html.ts'
import {
  type NewToken,
  normalizeTokenValue,
  spliceTokenValue,
  type Token,
  tokenPlainText,
  type TokenInputValue,
  tokensIn,
  tokenValueLength,
} from './token-value.ts'
import type { TokenView } from './token-view.ts'

export type TokenUpdate = Partial<Omit<Token, 'id'>>
type Insertion = {
  readonly reason: ChangeReason
  readonly event?: Event
  /** The token stays pending until it settles; what it gives updates the token. */
  readonly resolve?: PromiseLike<unknown>
}
type Tools = {
  readonly commits: TokenCommits
  readonly view: TokenView
  readonly describe: DescribeToken
}

/** Puts content into a token input and follows the tokens that are still being resolved. */
export function createTokenInsertion({ commits, view, describe }: Tools) {
  const { commit, latest } = commits

  const insert = (range: TextRange, content: readonly (string | NewToken)[], { resolve, ...request }: Insertion) => {
    const value = withFreshIds(content, latest())
    const [only] = value
    if (value.length !== 1 || only === undefined || typeof only === 'string') return replace(range, value, request)
    const token: Token = resolve ? { ...only, status: 'pending' } : only
    const next = tokenPlainText(latest())[range.end]
    const isTaken = replace(range, next && /\s/.test(next) ? [token] : [token, ' '], request)
    if (!isTaken) return false
    tell(`Inserted ${describe(token)} ${token.label}`)
    if (resolve) follow(token, resolve)
    return true
  }
  const replace = (range: TextRange, content: TokenInputValue, request: Omit<Insertion, 'resolve'>) => {
    const selection = caretAt(range.start + tokenValueLength(content))
    return commit(spliceTokenValue(latest(), range, content), { ...request, selection })
  }

  const follow = ({ id, label }: Token, resolution: PromiseLike<unknown>) => {
    const settle = (result: unknown) => {
      const wasPending = tokensIn(latest()).some(token => token.id === id && token.status === 'pending')
      const update = updateOf(result)
      updateToken(id, { ...update, status: update.status })
      if (wasPending && !update.status) tell(`${update.label ?? label} ready`)
    }
    const fail = () => {
      tell(`Couldn't add ${label}`)
      commits.rewrite(value => withoutToken(value, id))
      remove(id, { reason: 'imperative', record: false })
    }
    resolution.then(settle, fail)
  }

  const updateToken = (id: string, update: TokenUpdate): boolean => {
    const apply = (value: TokenInputValue) =>
      value.map(part => (typeof part !== 'string' && part.id === id ? { ...part, ...update, id } : part))
    commits.rewrite(apply)
    if (!tokensIn(latest()).some(token => token.id === id)) return false
    return commit(apply(latest()), { reason: 'imperative', record: false })
  }

  /** The caret stays in front of the same character. */
  const remove = (id: string, request: Parameters<typeof commit>[1]): boolean => {
    const index = latest().findIndex(part => typeof part !== 'string' && part.id === id)
    if (index === -1) return false
    const offset = tokenValueLength(latest().slice(0, index))
    const shift = (at: number) => (at > offset ? at - 1 : at)
    const selection = view.selection()
    return commit(withoutToken(latest(), id), {
      ...request,
      selection: selection && { start: shift(selection.start), end: shift(selection.end) },
    })
  }

  return { insert, updateToken, remove }
}

/** An inserted token never takes the id of one that is there. */
function withFreshIds(content: readonly (string | NewToken)[], value: TokenInputValue): TokenInputValue {
  const taken = new Set(tokensIn(value).map(({ id }) => id))
  return normalizeTokenValue(
    content.map(part =>
      typeof part !== 'string' && part.id && taken.has(part.id) ? { ...part, id: undefined } : part,
    ),
  )
}

const withoutToken = (value: TokenInputValue, id: string) =>
  normalizeTokenValue(value.filter(part => typeof part === 'string' || part.id !== id))

/** What an action gives may be anything; only a token's own fields count. */
function updateOf(result: unknown): TokenUpdate {
  if (typeof result !== 'object' || result === null) return {}
  const { type, value, label, status, data }: { [field: string]: unknown } = { ...result }
  return {
    ...(typeof type === 'string' && { type }),
    ...(typeof value === 'string' && { value }),
    ...(typeof label === 'string' && { label }),
    ...((status === 'pending' || status === 'unresolved') && { status }),
    ...(data !== undefined && { data }),
  }
}
