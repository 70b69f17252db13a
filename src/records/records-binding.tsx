import { createContext, use, useEffect, useMemo, useSyncExternalStore, type ReactNode } from 'react'
import type { CommandInput, CommandOutput } from '#core/command-types.ts'
import type { Contract } from '#core/contract.ts'
import type { RecordsSpec } from '#core/records-spec.ts'
import type { LiveRecordsStore } from '#src/store/live-records-store.ts'
import type { BoundViews, Records } from './create-records.ts'
import { createRecordsCache, type RecordsCache } from './records-cache.ts'
import type { RecordsOptions } from './records-options.ts'
import type { View, ViewState } from './view.ts'

type RecordsProviderProps = Omit<RecordsOptions, 'retryRefused'> & {
  /** Counts only when both are given. */
  readonly retryRefused?: Partial<NonNullable<RecordsOptions['retryRefused']>>
  readonly children: ReactNode
}

const CacheContext = createContext<RecordsCache | undefined>(undefined)
const PersistenceContext = createContext<LiveRecordsStore | undefined>(undefined)

/** Gives the components below it one instance of each module's records. */
export function RecordsProvider(props: RecordsProviderProps) {
  const { client, transport, persistence, offline, onUnsent, viewerId, onRefused, children } = props
  const { tries, delayMs } = props.retryRefused ?? {}
  const cache = useMemo(() => {
    const retryRefused = tries === undefined || delayMs === undefined ? undefined : { tries, delayMs }
    return createRecordsCache({ client, transport, persistence, offline, onUnsent, viewerId, retryRefused })
  }, [client, transport, persistence, offline, onUnsent, viewerId, tries, delayMs])
  useEffect(() => cache.hold(), [cache])
  useEffect(() => cache.reportTo(onRefused), [cache, onRefused])

  return (
    <CacheContext value={cache}>
      <PersistenceContext value={persistence}>{children}</PersistenceContext>
    </CacheContext>
  )
}

export const useRecords = <C extends Contract, S>(spec: RecordsSpec<C, S>): Records<C, S> =>
  useRecordsCache().recordsOf(spec)

/** For whoever needs records of many modules, or only later. */
export function useRecordsCache(): RecordsCache {
  const cache = use(CacheContext)
  if (!cache) throw new Error('useRecords needs a RecordsProvider above it')
  return cache
}

/** Follows a view. With an input that isn't known yet, `undefined`, it reads nothing and stays "loading". */
export function useRecordsView<C extends Contract, S, Name extends BoundViews<C, S>>(
  spec: RecordsSpec<C, S>,
  name: Name,
  ...given: [input?: CommandInput<C, Name>]
): ViewState<CommandOutput<C, Name>> {
  const { views } = useRecords(spec)
  const [input] = given
  const isUnknown = given.length > 0 && input === undefined
  const { subscribe, getSnapshot } = isUnknown ? noView : views[name](input as CommandInput<C, Name>)
  return useSyncExternalStore(subscribe, getSnapshot, getSnapshot)
}

/** The local store of the nearest provider. */
export const usePersistence = (): LiveRecordsStore | undefined => use(PersistenceContext)

const noState: ViewState<never> = { status: 'loading' }
const noView: Pick<View<never>, 'subscribe' | 'getSnapshot'> = {
  subscribe: () => () => {},
  getSnapshot: () => noState,
}
