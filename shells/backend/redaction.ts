import {
  AUTH_SCHEME_RE,
  EMAIL_RE,
  isSensitiveObjectKey,
  isSensitiveParam,
  JWT_RE,
  PEM_BLOCK_RE,
  SENSITIVE_HEADER_RE,
  TOKEN_PATTERNS,
  URL_IN_TEXT_RE,
} from './secret-patterns.ts'

/** Stands where a secret stood. */
export const REDACTED = '[REDACTED]'

export type RedactionOptions = {
  /** Texts that must never appear, such as the values of secret settings. */
  readonly secretValues?: readonly string[]
  /** True unless said otherwise. */
  readonly redactEmails?: boolean
}
/** A plain list holds the secret values. */
type Options = readonly string[] | RedactionOptions

const MAX_DEPTH = 32

/** Removes known secrets, credentials, the secret parts of addresses, and e-mail addresses. */
export function redactText(text: string, options?: Options): string {
  const { secretValues, redactEmails } = normalizeOptions(options)
  const known = redactCredentials(scrubDynamicSecrets(text, secretValues))
  const result = known.replace(URL_IN_TEXT_RE, url => redactUrl(url))
  return redactEmails ? result.replace(EMAIL_RE, REDACTED) : result
}

/** Removes what can be told for a credential by its form. */
export function redactCredentials(text: string): string {
  const result = text
    .replace(PEM_BLOCK_RE, REDACTED)
    .replace(AUTH_SCHEME_RE, `$1 ${REDACTED}`)
    .replace(JWT_RE, match => (match.includes('.') ? REDACTED : match))
  return TOKEN_PATTERNS.reduce((rest, pattern) => rest.replace(pattern, REDACTED), result)
}

/** Removes the values, also as they stand in an address. */
export function scrubDynamicSecrets(text: string, secretValues: readonly string[]): string {
  const secrets = secretValues.filter(isSecret)
  return replaceSecrets(text, [...secrets, ...secrets.map(value => encodeURIComponent(value.toWellFormed()))])
}

/** The longest go first, so that a secret that begins another one doesn't leave the other's end. */
export function replaceSecrets(text: string, secretValues: readonly string[]): string {
  const secrets = Array.from(new Set(secretValues)).filter(isSecret)
  return secrets.sort((a, b) => b.length - a.length).reduce((rest, secret) => rest.replaceAll(secret, REDACTED), text)
}

/** Removes the sign-in of an address and the values of its sensitive parameters. */
export function redactUrl(url: string, secretValues: readonly string[] = []): string {
  const text = scrubDynamicSecrets(url, secretValues)
  if (!URL.canParse(text)) return redactRelativeUrl(text)
  const { protocol, username, password, host, pathname, search, hash } = new URL(text)
  const signIn = username || password ? `${REDACTED}@` : ''
  return `${protocol}//${signIn}${host}${pathname}${scrubQueryString(search)}${scrubFragment(hash)}`
}

export function redactRelativeUrl(url: string): string {
  const [, path = '', query = '', fragment = ''] = /^([^?#]*)(\?[^#]*)?(#[^]*)?$/.exec(url) ?? []
  return path + scrubQueryString(query) + scrubFragment(fragment)
}

/** A redacted copy of a JSON-like value. */
export function redactObject(value: unknown, options?: Options): unknown {
  const rules = normalizeOptions(options)
  const seen = new WeakSet()

  function redactValue(part: unknown, depth: number): unknown {
    if (depth > MAX_DEPTH) return REDACTED
    if (typeof part === 'string') return redactText(part, rules)
    if (typeof part !== 'object' || part === null) return part
    if (seen.has(part)) return REDACTED
    seen.add(part)
    if (Array.isArray(part)) return part.map(item => redactValue(item, depth + 1))
    return Object.fromEntries(
      Object.entries(part).map(([key, member]) => [
        key,
        isSensitiveObjectKey(key) ? REDACTED : redactValue(member, depth + 1),
      ]),
    )
  }
  return redactValue(value, 0)
}

export function redactHeaders(
  headers: Readonly<Record<string, string>> | Iterable<readonly [string, string]>,
  options?: Options,
): Record<string, string> {
  const pairs = Symbol.iterator in headers ? Array.from(headers) : Object.entries(headers)
  return Object.fromEntries(
    pairs.map(([name, value]) => [name, SENSITIVE_HEADER_RE.test(name) ? REDACTED : redactText(value, options)]),
  )
}

/** Shorter ones stand in ordinary words too. */
const isSecret = (value: string) => value.length >= 4

function normalizeOptions(options: Options = {}): Required<RedactionOptions> {
  const { secretValues = [], redactEmails = true } = isList(options) ? { secretValues: options } : options
  return { secretValues, redactEmails }
}

const isList = (options: Options): options is readonly string[] => Array.isArray(options)

const scrubFragment = (fragment: string) => (fragment.includes('=') ? scrubQueryString(fragment) : fragment)

/** The first character, `?` or `#`, stays. */
function scrubQueryString(text: string): string {
  const pairs = text
    .slice(1)
    .split('&')
    .map(pair => {
      const end = pair.indexOf('=')
      return end >= 0 && isSensitiveParam(decoded(pair.slice(0, end))) ? pair.slice(0, end + 1) + REDACTED : pair
    })
  return text.charAt(0) + pairs.join('&')
}

function decoded(name: string): string {
  try {
    return decodeURIComponent(name)
  } catch {
    return name // not an encoded name
  }
}
