type Range = { readonly label: string; readonly min?: number; readonly max?: number }

/** Only digits count as a whole number: neither "1e3" nor " 5". */
export function wholeNumberIssue(
  text: string,
  { label, min = 0, max = Number.MAX_SAFE_INTEGER }: Range,
): string | undefined {
  const isFit = /^\d+$/.test(text) && Number(text) >= min && Number(text) <= max
  return isFit ? undefined : `${label} must be a whole number from ${min} to ${max}.`
}
