export type SignInRefusal = 'wrong' | 'short' | 'bad-email' | 'email-taken' | 'taken' | 'offline'

/** The code by which the sign-in service names a refusal; empty when it sent none. */
export async function readAuthErrorCode(answer: Response): Promise<string> {
  const body: unknown = await answer.json().catch(() => undefined)
  const code = body instanceof Object && 'code' in body ? body.code : undefined
  return typeof code === 'string' ? code : ''
}

/** Why somebody couldn't sign in, or with `create` couldn't make an account. */
export function mapSignInError(status: number, code: string, create: boolean): SignInRefusal {
  if (!create && (status === 401 || code === 'INVALID_EMAIL_OR_PASSWORD' || code === 'INVALID_EMAIL')) return 'wrong'
  if (code === 'PASSWORD_TOO_SHORT') return 'short'
  if (code === 'INVALID_EMAIL' || code === 'VALIDATION_ERROR') return 'bad-email'
  // Some versions of the service add what to do about it.
  if (code.startsWith('USER_ALREADY_EXISTS')) return 'email-taken'
  if (NAME_CODES.has(code)) return 'taken'
  return 'offline'
}

export const mapResetRequestError = (status: number): 'bad-email' | 'offline' =>
  status === 400 ? 'bad-email' : 'offline'

export function mapResetPasswordError(status: number, code: string): 'short' | 'code' | 'offline' {
  if (code === 'PASSWORD_TOO_SHORT') return 'short'
  return status === 400 || status === 403 ? 'code' : 'offline'
}

const NAME_CODES = new Set(['USERNAME_IS_ALREADY_TAKEN', 'INVALID_USERNAME', 'FAILED_TO_CREATE_USER'])
