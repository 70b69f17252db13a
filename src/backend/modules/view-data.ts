import type { CommandInput, CommandOutput } from '#core/command-types.ts'
import type { Contract } from '#core/contract.ts'
import type { RecordsSpec } from '#core/records-spec.ts'
import { isRefusal } from '#frontend/live/rpc-error.ts'
import { useKeepTrying } from '#src/backend/backend.ts'
import type { BoundViews } from '#src/records/create-records.ts'
import { useRecords, useRecordsView } from '#src/records/records-binding.tsx'

/** What a view holds. A read that failed is repeated until it succeeds or the backend refuses it. */
export function useViewData<C extends Contract, S, Name extends BoundViews<C, S>>(
  spec: RecordsSpec<C, S>,
  name: Name,
  input: CommandInput<C, Name> | undefined,
): CommandOutput<C, Name> | undefined {
  const { views } = useRecords(spec)
  const { data, error } = useRecordsView(spec, name, input)
  useKeepTrying(error !== undefined && !isRefusal(error), () => {
    if (input !== undefined) void views[name](input).refresh()
  })
  return data
}
