type ModelError = {
  readonly message: string
  /** As the provider or our code wrote it, when that isn't for people. */
  readonly details?: string
}

const BUSY = /\b(?:429|503|529)\b|rate.?limit|overloaded|too many requests|capacity|quota/i
const REFUSED = /\b(?:401|403)\b|unauthori[zs]ed|forbidden|invalid.{0,12}(?:api.?)?key|authentication/i
const DROPPED =
  /timed? ?out|network|fetch failed|failed to fetch|ECONN|ETIMEDOUT|socket|connection (?:closed|reset|lost)|\b50[24]\b/i

/** Marks of code, of which people can make nothing. */
const INTERNAL = [
  /[{}]|=>|\b(?:undefined|null)\b/,
  /Cannot read|is not (?:a function|defined)|status code|Error:|Exception/,
  /^\s*at \S+ \(/m,
  /^\d{3}\b/,
  /[a-z]+[A-Z][a-z]+\(/,
]

/** What a failed reply tells people, from whatever text came with the failure. */
export function classifyModelError(error = ''): ModelError {
  const details = error.trim()
  if (!details) return { message: "Something went wrong, so there's no reply." }
  const isInternal = INTERNAL.some(mark => mark.test(details))
  const isEnded = /[.!?]$/.test(details)
  // A sentence that somebody wrote for people, whatever it is about.
  if (!isInternal && isEnded && /\s/.test(details)) return { message: details }
  if (BUSY.test(details)) return { message: 'The model is busy right now. Try again in a moment.', details }
  if (REFUSED.test(details)) {
    return { message: 'The model provider refused the request. A model key or its access may need a look.', details }
  }
  if (DROPPED.test(details)) return { message: 'The connection to the model dropped.', details }
  if (isInternal || !isEnded) return { message: "Something broke on our side, so there's no reply.", details }
  return { message: details }
}
