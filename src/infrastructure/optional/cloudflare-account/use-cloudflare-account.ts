import { useEffect, useRef, useState } from 'react'
import { failureMessage } from '#src/backend/failure-message.ts'
import { openWebLink } from '#src/lib/outside-link.ts'
import type { CloudflareAccount, CloudflareConnection, DiscoveredResource } from './cloudflare-connection.ts'
import { discoverResources, selectionGroups } from './discover-resources.ts'

export const MOST_CHOSEN = 200

type AccountState = {
  readonly open: boolean
  readonly busy: boolean
  /** A discovery runs. */
  readonly scanning: boolean
  readonly message: string
  readonly error: string
  /** Where to sign in. */
  readonly url: string
  readonly accounts: readonly CloudflareAccount[]
  /** The chosen account. */
  readonly selected: string
  /** The last page of accounts that was read. */
  readonly page: number
  readonly more: boolean
  readonly warnings: readonly string[]
  readonly resources: readonly DiscoveredResource[]
  readonly chosen: readonly string[]
  readonly queries?: unknown
}

const START: AccountState = {
  open: false,
  busy: false,
  scanning: false,
  message: '',
  error: '',
  url: '',
  accounts: [],
  selected: '',
  page: 0,
  more: false,
  warnings: [],
  resources: [],
  chosen: [],
}

const noAccounts = { accounts: [], selected: '', more: false }
const idsOf = (resources: readonly DiscoveredResource[]) => resources.map(({ id }) => id)

export type CloudflareAccountControls = ReturnType<typeof useCloudflareAccount>

/** What a person does with a project's provider account. Nothing of it changes the account. */
export function useCloudflareAccount(connection: CloudflareConnection) {
  const [state, setState] = useState(START)
  const change = (changes: Partial<AccountState>) => setState(last => ({ ...last, ...changes }))
  const isStopped = useRef(false)
  const stop = () => {
    isStopped.current = true
  }
  useEffect(() => stop, [])

  const { busy, selected, page, resources, chosen, queries } = state

  const work = async (
    start: Partial<AccountState>,
    run: () => Promise<void>,
    otherwise: string,
    whenFailed: Partial<AccountState> = {},
  ) => {
    if (busy) return
    change({ busy: true, error: '', ...start })
    try {
      await run()
    } catch (error) {
      change({ error: failureMessage(error, otherwise), ...whenFailed })
    } finally {
      change({ busy: false, scanning: false })
    }
  }

  const loadAccounts = async (next: number) => {
    if (!connection.accounts) return
    const answer = await connection.accounts(next)
    setState(last => {
      const accounts = next === 1 ? answer.accounts : mergedById(last.accounts, answer.accounts)
      const [only] = accounts.length === 1 ? accounts : []
      const isListed = accounts.some(({ id }) => id === last.selected)
      return { ...last, accounts, page: next, more: answer.more, selected: isListed ? last.selected : (only?.id ?? '') }
    })
  }

  return {
    ...state,
    stop,

    setOpen: (open: boolean) => {
      if (!open) {
        stop()
        return change({ open })
      }
      const own = connection.resources ?? []
      const scoped = connection.scope?.path.account_id
      change({ open, resources: own, chosen: idsOf(own), ...(scoped && { selected: scoped }) })
    },

    signIn: () =>
      work(
        { message: '', url: '', ...noAccounts },
        async () => {
          const url = await connection.connect()
          if (!url) return change({ message: 'Sign-in is ready. Check the connection to confirm the account.' })
          openWebLink(url)
          change({ url, message: 'Finish signing in with Cloudflare, then check the connection here.' })
        },
        'Couldn’t start Cloudflare sign-in.',
      ),

    check: () =>
      work(
        { message: '' },
        async () => {
          const { name, email } = await connection.check()
          change({ url: '', message: `Connected to ${name ?? email ?? 'your Cloudflare account'}.` })
          await loadAccounts(1)
        },
        'Couldn’t check the Cloudflare connection.',
        noAccounts,
      ),

    loadMore: () => work({}, () => loadAccounts(page + 1), 'Couldn’t load more accounts.'),

    chooseAccount: (accountId: string) => {
      if (accountId === selected) return
      change({ selected: accountId, resources: [], chosen: [], queries: undefined, warnings: [], error: '' })
    },

    discover: async () => {
      const { discover } = connection
      if (!discover || !selected || busy) return
      isStopped.current = false
      const kept = resources.filter(({ offset }) => offset === undefined)
      const keptIds = new Set(idsOf(kept))
      await work(
        {
          scanning: true,
          warnings: [],
          message: 'Reading Cloudflare infrastructure…',
          resources: kept,
          chosen: chosen.filter(id => keptIds.has(id)),
          queries: undefined,
        },
        () =>
          discoverResources({
            accountId: selected,
            discover,
            kept,
            isStopped: () => isStopped.current,
            onProgress: change,
          }),
        'Couldn’t finish discovery. Your project infrastructure is unchanged.',
      )
    },

    choose: (id: string, isChosen: boolean) =>
      setState(last => {
        const others = last.chosen.filter(other => other !== id)
        return { ...last, chosen: isChosen ? [...others, id] : others }
      }),
    clearChosen: () => change({ chosen: [] }),

    apply: async () => {
      const { select, onDiscovered } = connection
      if (!select || !selected) return
      await work(
        {},
        async () => {
          const groups = selectionGroups(resources.filter(({ id }) => chosen.includes(id)))
          await select(selected, groups, queries)
          change({ message: `Project infrastructure updated. ${chosen.length} Cloudflare resources selected.` })
          onDiscovered?.()
        },
        'Couldn’t update this project’s resources.',
      )
    },
  }
}

/** Known accounts keep their places, but take their newer names. */
function mergedById(known: readonly CloudflareAccount[], found: readonly CloudflareAccount[]) {
  const byId = new Map([...known, ...found].map(account => [account.id, account]))
  return Array.from(byId.values())
}
