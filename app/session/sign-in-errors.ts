import type { mapResetPasswordError, SignInRefusal } from '#src/lib/auth-errors.ts'

/** Why the backend refused to sign somebody in; pages hear its code. Any other failure is a plain error. */
export abstract class Refused extends Error {
  abstract readonly code: string
}

export class WrongLogin extends Refused {
  readonly code = 'WRONG'
}
export class ShortPassword extends Refused {
  readonly code = 'SHORT'
}
export class BadEmail extends Refused {
  readonly code = 'BAD_EMAIL'
}
export class EmailTaken extends Refused {
  readonly code = 'EMAIL_TAKEN'
}
export class NameTaken extends Refused {
  readonly code = 'TAKEN'
}
export class BadCode extends Refused {
  readonly code = 'CODE'
}
export class TooMany extends Refused {
  readonly code = 'LIMITED'
}
/** The browser came back without a person. */
export class SignInFailed extends Refused {
  readonly code = 'FAILED'
}

type Kind = SignInRefusal | ReturnType<typeof mapResetPasswordError>

const KINDS = {
  wrong: WrongLogin,
  short: ShortPassword,
  'bad-email': BadEmail,
  'email-taken': EmailTaken,
  taken: NameTaken,
  code: BadCode,
} as const satisfies Record<Exclude<Kind, 'offline'>, new () => Refused>

/** The error for what the backend answered; `otherwise` begins the sentence of a plain one. */
export const refusalOf = (kind: Kind, otherwise: string, { status }: Response): Error =>
  kind === 'offline' ? new Error(`${otherwise}: ${status}`) : new KINDS[kind]()
