import type { OptimisticRows } from '#core/records-spec.ts'

type Collections = Readonly<Record<string, OptimisticRows>>

/** Binds commands that answer a record, and show it changed at once when the page has it. */
export const shownAtOnce =
  <Name extends string, Row extends object>(record: Name) =>
  <Input extends { readonly id: string }>(edit: (draft: Row, input: Input) => void) =>
    ({
      answers: record,
      optimistic: (input: Input, collections: Collections) =>
        collections[record]?.update(input.id, row => edit(row as Row, input)), // a collection holds its own record
    }) as const
