import type { CommandInput, CommandOutput } from '#core/command-types.ts'
import type { Contract } from '#core/contract.ts'
import type { RecordsSpec } from '#core/records-spec.ts'
import type { BoundViews } from '#src/records/create-records.ts'
import { useRecords, useRecordsView } from '#src/records/records-binding.tsx'
import type { View, ViewState } from '#src/records/view.ts'

type NativeView<Data> = ViewState<Data> & Pick<View, 'refresh' | 'hearNews'>

/** Follows a view and can read it again. Without an input it asks nothing and stays "loading". */
export function useNativeView<C extends Contract, S, Name extends BoundViews<C, S>>(
  binding: RecordsSpec<C, S>,
  view: Name,
  input: CommandInput<C, Name> | null | undefined,
): NativeView<CommandOutput<C, Name>> {
  const { views } = useRecords(binding)
  const state = useRecordsView(binding, view, input ?? undefined)
  const { refresh, hearNews } = input == null ? nothingToRead : views[view](input)
  return { ...state, refresh, hearNews }
}

const nothingToRead = { refresh: async () => {}, hearNews: () => {} }
