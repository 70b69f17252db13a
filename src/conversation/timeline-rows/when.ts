import { formatWhen } from '#src/lib/time/format-when.ts'

/** When a record's row says that it happened. */
export type When = ReturnType<typeof formatWhen>

export const whenOf = (time: string): When => formatWhen(time, new Date())
