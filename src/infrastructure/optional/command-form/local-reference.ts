import { isRecord } from '#core/json-schema.ts'
import { SchemaRefusal } from './command-schema.ts'
import { UNSAFE_KEYS } from '../../views/format/view-fields.ts'

/** What a reference such as `#/$defs/name` names. Nothing outside of the schema is fetched. */
export function resolveLocalReference(root: unknown, reference: string): unknown {
  if (!reference.startsWith('#/')) throw new SchemaRefusal('Only local schema references can be resolved.')
  let current = root
  for (const segment of reference.slice(2).split('/')) {
    if (/~(?![01])/.test(segment)) throw new SchemaRefusal('This schema reference is malformed.')
    const name = segment.replaceAll('~1', '/').replaceAll('~0', '~')
    if (!isRecord(current)) throw new SchemaRefusal()
    if (UNSAFE_KEYS.has(name) || !Object.hasOwn(current, name) || current[name] === undefined) {
      throw new SchemaRefusal('This local schema reference is unavailable.')
    }
    current = current[name]
  }
  return current
}
