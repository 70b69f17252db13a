export type ValueLabelOptions = {
  /** Of more labels only the number is told. */
  readonly maxLabels?: number
  readonly getMoreLabel?: (count: number) => string
}

/** The labels of several selected values as one text. */
export function formatValueLabels(
  labels: readonly string[],
  { maxLabels, getMoreLabel }: ValueLabelOptions,
  locale = 'en-US',
): string {
  if (maxLabels === undefined) return labels.join(', ')
  const left = labels.length - maxLabels
  const parts = left > 0 ? [...labels.slice(0, maxLabels), getMoreLabel?.(left) ?? `${left} more`] : labels
  if (!('ListFormat' in Intl)) return parts.join(', ')
  // The built-in text is English, and so must be the words around it.
  return formatterFor(getMoreLabel ? locale : 'en-US').format(parts)
}

const formatters = new Map<string, Intl.ListFormat>()

function formatterFor(locale: string): Intl.ListFormat {
  const formatter = formatters.get(locale) ?? new Intl.ListFormat(locale, { type: 'conjunction' })
  formatters.set(locale, formatter)
  return formatter
}
