import type { Row } from '#core/records-spec.ts'

/** A field's value, or a list of values of which one must match. */
export type Where<R extends Row = Row> = { readonly [Field in keyof R]?: R[Field] | readonly R[Field][] }

/** The accepted values by field. A field without a value asks for nothing. */
export const conditionsOf = (where: Where): ReadonlyMap<string, readonly unknown[]> =>
  new Map(
    Object.entries(where)
      .filter(([, wanted]) => wanted !== undefined)
      .map(([field, wanted]) => [field, Array.isArray(wanted) ? wanted : [wanted]]),
  )
