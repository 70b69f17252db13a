import * as z from 'zod'

// Compiled checks would need `unsafe-eval`, which the pages' content security policy forbids.
z.config({ jitless: true, customError: tooLong })

/** People read this one: what they write may be too long. */
function tooLong(issue: z.core.$ZodRawIssue): string | undefined {
  if (issue.code !== 'too_big' || issue.origin !== 'string') return undefined
  return `Use at most ${issue.maximum.toLocaleString('en')} characters.`
}

export { z }

const UNSAFE_NAMES = ['__proto__', 'constructor', 'prototype']

/** A map from names to values. It refuses names that reach a prototype; a plain record drops or keeps them. */
export const safeRecord = <Key extends z.core.$ZodRecordKey, Value extends z.core.SomeType>(key: Key, value: Value) =>
  z.preprocess(
    (input: z.input<z.ZodRecord<Key, Value>>, context) => {
      for (const name of UNSAFE_NAMES) {
        if (Object.hasOwn(Object(input), name)) {
          context.issues.push({ code: 'custom', message: 'Unsafe object key.', path: [name], input })
        }
      }
      return input
    },
    z.record(key, value),
  )
