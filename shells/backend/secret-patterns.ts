/** Query parameters and object keys whose values are never shown, besides those that end like one. */
const SENSITIVE_PARAM_NAMES: ReadonlySet<string> = new Set([
  'access_token',
  'api_key',
  'apikey',
  'auth',
  'authorization',
  'client_secret',
  'code',
  'id_token',
  'jwt',
  'key',
  'passwd',
  'password',
  'pwd',
  'refresh_token',
  'secret',
  'session',
  'session_id',
  'sig',
  'signature',
  'state',
  'token',
  'webhook_secret',
  'x-amz-credential',
  'x-amz-security-token',
  'x-amz-signature',
])

/** The word has to end the name: an `author` or a `tokenizer` is no secret. */
const SENSITIVE_KEY_RE =
  /(?:^|[_-])(?:secret|token|password|passwd|pwd|api[_-]?key|authorization|auth|cookie|private[_-]?key|client[_-]?secret|session[_-]?id|signature|credential)s?$/i

export const SENSITIVE_HEADER_RE: RegExp =
  /authorization|cookie|secret|token|password|signature|credential|api[_-]?key/i

export function isSensitiveParam(name: string): boolean {
  const lower = name.toLowerCase()
  return SENSITIVE_PARAM_NAMES.has(lower) || SENSITIVE_KEY_RE.test(lower)
}

/** Reads `apiKey` as `api_key`. */
export const isSensitiveObjectKey = (key: string): boolean =>
  isSensitiveParam(key.replace(/([a-z\d])([A-Z])/g, '$1_$2'))

/** OpenPGP puts the word BLOCK behind the KEY of the others. */
export const PEM_BLOCK_RE: RegExp = (() => {
  const label = '(?:[A-Z\\d ]* )?(?:PRIVATE|SECRET|RSA|EC|DSA|OPENSSH|PGP) KEY(?: BLOCK)?'
  return new RegExp(`-----BEGIN ${label}-----[^]*?-----END ${label}-----`, 'g')
})()

export const AUTH_SCHEME_RE: RegExp = /\b(Bearer|Basic|Token)\s+[\w.~+/=-]{8,}/gi

/**
 * A JSON Web Token; `eyJ` is how `{"` and a letter begin in base64. Other text that begins so matches up to its first
 * dot, since looking for a token at each of its places would take very long.
 */
export const JWT_RE: RegExp = /(?:\b|(?<=%[\dA-Fa-f]{2}))eyJ(?:[\w-]{8,}\.eyJ[\w-]{8,}\.[\w-]{8,}\b|[\w-]*)/g

/** In an escaped address the word may follow two digits: `%3Dsk-…`. */
const WORD_START = '(?:\\b|(?<=%[\\dA-Fa-f]{2}))'

/** Credentials that are known by the prefix their vendor gives them. */
export const TOKEN_PATTERNS: readonly RegExp[] = [
  /sk-ant-(?:api\d\d-)?[\w-]{12,}\b/, // Anthropic; before OpenAI, whose keys begin alike
  /sk-(?:proj-|svcacct-|admin-)?[\w-]{20,}\b/, // OpenAI
  /[spr]k_(?:live|test)_[A-Za-z\d]{16,}\b/, // Stripe
  /whsec_[A-Za-z\d]{16,}\b/, // Stripe webhooks
  /(?:gh[pousr]|github_pat)_\w{20,}\b/, // GitHub
  /lin_api_[A-Za-z\d]{20,}\b/, // Linear
  /(?:vercel|vc[piark])_[\w-]{20,}\b/, // Vercel
  /(?:cf|cfat|cfut|cfk|cfrk|cfapi)_[\w-]{20,}\b/, // Cloudflare
  /v1\.0-[\da-f]{20,}-[\da-f]{20,}\b/, // Cloudflare Origin CA
  /(?:AKIA|ASIA|AGPA|AIDA|AROA|AIPA|ANPA|ANVA)[A-Z\d]{16}\b/, // AWS
  /xox[bpars]-[A-Za-z\d-]{10,}\b/, // Slack
  /AIza[\w-]{35}\b/, // Google
  /npm_[A-Za-z\d]{24,}\b/, // npm
  /(?<=\/api\/v1\/)[A-Za-z\d]{64}(?=\/gifs\/)/, // KLIPY, whose key is a step of the address
].map(pattern => new RegExp(WORD_START + pattern.source, 'g'))

/** A marker set before doesn't end the address: more secrets may follow it. */
export const URL_IN_TEXT_RE: RegExp = /\bhttps?:\/\/(?:\[REDACTED\]|[^\s"'<>)\]])+/gi

/** No address is longer than 254 characters; without that limit, long texts without one would take very long. */
export const EMAIL_RE: RegExp = /\b[\w.%+-]{1,254}@[A-Za-z\d.-]+\.[A-Za-z]{2,}\b/g
