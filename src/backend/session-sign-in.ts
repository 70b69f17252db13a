/** Who else can say who somebody is. */
export type Provider = 'discord' | 'google'

/** How a page signs in. Every operation that fails does so with an error whose message is one word, such as "wrong". */
export interface AuthAdapter {
  /** Whether anybody is signed in, where that can be told without asking the backend. */
  signedIn?(): Promise<boolean>
  /** From now on the page asks in the name of whoever has signed in last. */
  enter?(): void
  signIn(email: string, password: string, create: boolean, name?: string): Promise<void>
  sendResetCode(email: string): Promise<void>
  resetWithEmailCode(email: string, code: string, password: string): Promise<void>
  signInWith(provider: Provider): Promise<void>
  guest(): Promise<void>
  signOut(): Promise<void>
}

const TAKEN = ['taken', 'email-taken']
const REFUSALS = [...TAKEN, 'bad-email', 'wrong', 'short', 'limited']
const SECOND_TRY_MS = 800

/** Signs in, or creates an account, with a second try when the first one wasn't refused. */
export async function signInPatiently(
  adapter: Pick<AuthAdapter, 'signIn'>,
  email: string,
  password: string,
  create: boolean,
  name?: string,
): Promise<void> {
  try {
    await adapter.signIn(email, password, create, name)
  } catch (error) {
    if (isOneOf(REFUSALS, error)) throw error
    await new Promise(resolve => setTimeout(resolve, SECOND_TRY_MS))
    await adapter.signIn(email, password, create, name).catch(async (refusal: unknown) => {
      if (!create || !isOneOf(TAKEN, refusal)) throw refusal
      // The first try may have made the account, and only its answer was lost.
      await adapter.signIn(email, password, false).catch(() => Promise.reject(refusal))
    })
  }
}

/** Sets a new password with an emailed code, and signs in. */
export async function resetPatiently(
  adapter: Pick<AuthAdapter, 'signIn' | 'resetWithEmailCode'>,
  email: string,
  code: string,
  password: string,
): Promise<void> {
  await adapter.resetWithEmailCode(email, code, password).catch(async (refusal: unknown) => {
    if (!isOneOf(['code'], refusal)) throw refusal
    // The code works once: an earlier try may have set the password, and only the sign-in after it was lost.
    await adapter.signIn(email, password, false).catch((error: unknown) => {
      throw isOneOf(REFUSALS, error) ? refusal : error
    })
  })
}

const isOneOf = (words: readonly string[], error: unknown) => error instanceof Error && words.includes(error.message)
