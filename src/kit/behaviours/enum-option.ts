import type { OptionParser } from '#kit/core/declaring/declaration.ts'

/** Reads an option that names one of the values; "false" turns it off. */
export const enumOption =
  <Value extends string>(values: readonly Value[], fallback: Value): OptionParser<Value | false | undefined> =>
  text => {
    if (text === null || text === undefined) return undefined
    return text === 'false' ? false : (values.find(value => value === text) ?? fallback)
  }
