/** The text that stands for a value: in the keys of parts, in highlights and selections. */
export function keyOfValue(value: unknown, keyOf?: (value: unknown) => string): string {
  if (value === null || value === undefined) return ''
  if (keyOf) return keyOf(value)
  if (typeof value !== 'object') return textOf(value)
  const { value: inner, id }: { value?: unknown; id?: unknown } = value
  return textOf([inner, id].find(isPlain) ?? value)
}

const isPlain = (value: unknown) => value !== null && value !== undefined && typeof value !== 'object'

const textOf = (value: unknown) => String(value as string)
