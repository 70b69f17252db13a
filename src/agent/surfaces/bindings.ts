import { isRecord } from '#core/json-schema.ts'
import { valueAtPointer } from './data-pointer.ts'

const isBinding = (value: unknown): value is { readonly '@path': unknown } =>
  isRecord(value) && Object.hasOwn(value, '@path')

/** The absolute pointer of a binding. */
export const pathOf = (value: unknown, base: string): string | undefined =>
  isBinding(value) ? absolutePointer(String(value['@path']), base) : undefined

export const absolutePointer = (pointer: string, base: string) =>
  pointer.startsWith('/') ? pointer : `${base}/${pointer}`

/** The value with what its bindings read in their places, however deep they are. */
export const resolveBindings = (value: unknown, base: string, data: unknown): unknown =>
  mapBindings(value, pointer => valueAtPointer(data, absolutePointer(pointer, base)))

/** The same for a row of a table: relative bindings read the row. */
export const resolveRowBindings = (value: unknown, row: unknown, data: unknown): unknown =>
  mapBindings(value, pointer => valueAtPointer(pointer.startsWith('/') ? data : row, pointer))

function mapBindings(value: unknown, read: (pointer: string) => unknown): unknown {
  if (isBinding(value)) return read(String(value['@path']))
  if (Array.isArray(value)) return value.map(element => mapBindings(element, read))
  if (!isRecord(value)) return value
  return Object.fromEntries(Object.entries(value).map(([key, inside]) => [key, mapBindings(inside, read)]))
}

/** Where the bindings inside a value read; relative ones only with a base. */
export function bindingPathsOf(value: unknown, base?: string): readonly string[] {
  const paths: string[] = []
  mapBindings(value, pointer => {
    if (pointer.startsWith('/') || base !== undefined) paths.push(absolutePointer(pointer, base ?? ''))
    return undefined
  })
  return paths
}

export function textOf(value: unknown): string | undefined {
  if (value === null || value === undefined) return undefined
  return typeof value === 'object' ? JSON.stringify(value) : String(value as string | number | boolean)
}

/** One of the known words, whatever a bot has sent. */
export const oneOf = <const Word extends string, const Fallback = undefined>(
  value: unknown,
  words: readonly Word[],
  fallback?: Fallback,
): Word | Fallback => words.find(word => word === value) ?? (fallback as Fallback)
