import { safeRecord, z } from '#core/zod.ts'
import { filledText } from '../fields.ts'

const matching = (max: number, form: RegExp) => z.string().check(z.maxLength(max), z.regex(form))

export const nodeId = matching(160, /^[a-zA-Z0-9_.:/-]+$/)
export const viewId = z.string().regex(/^[a-zA-Z][a-zA-Z0-9_]{0,59}$/)
export const fingerprint = z.string().regex(/^[a-f0-9]{64}$/)
/** Milliseconds since 1970. */
export const time = z.number()
export const pastTime = time.min(0)

export const pathKey = z.string().regex(/^[a-zA-Z][a-zA-Z0-9_]{0,79}$/)
const MAX_PATH_KEYS = 20
export const path = safeRecord(pathKey, filledText(1024)).refine(
  keys => Object.keys(keys).length <= MAX_PATH_KEYS,
  'Too many path keys',
)
