import { isRecord } from '#core/json-schema.ts'

export type CommandFailure = {
  /** All but "other" are mended at the connection. */
  readonly kind: 'sign-in' | 'permission' | 'other'
  readonly message: string
}

const SIGN_IN_TEXTS: ReadonlySet<unknown> = new Set([
  'Sign in to this infrastructure connection first.',
  'This infrastructure connection needs a new sign-in. Connect again.',
])

const otherMessages = {
  load: 'Commands could not be loaded. Check the resource connection and try again.',
  run: 'The command could not complete. Check the connection and current resource before retrying.',
} as const

/** Says what failed in words of our own, since the provider's may repeat what was sent. */
export function classifyCommandError(error: unknown, phase: keyof typeof otherMessages): CommandFailure {
  const { code, name, message } = isRecord(error) ? error : {}
  const known = typeof code === 'string' ? code : name
  if ((known === 'FORBIDDEN' || known === 'INVALID') && SIGN_IN_TEXTS.has(message)) {
    return { kind: 'sign-in', message: 'Sign in to the Cloudflare connection to load or run resource commands.' }
  }
  if (known === 'FORBIDDEN' || known === 'NOT_MEMBER') {
    return {
      kind: 'permission',
      message: 'This connection cannot access the resource. Check its account and permissions before retrying.',
    }
  }
  return { kind: 'other', message: otherMessages[phase] }
}
