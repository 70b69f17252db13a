import { defaultToaster } from '#kit/overlays/toast/toaster.ts'
import type { AuthAdapter } from '#src/backend/session-sign-in.ts'
import type { Answer } from '#bridge/host.ts'
import { lookUp } from '#src/lib/look-up.ts'
import { bridge, fire } from './bridge.ts'

const LOCKED = 'locked-keychain'

/** The words that the screens know for the failures of the main process; any other failure is "offline". */
const SIGN_IN = {
  TAKEN: 'taken',
  EMAIL_TAKEN: 'email-taken',
  BAD_EMAIL: 'bad-email',
  WRONG: 'wrong',
  SHORT: 'short',
  LIMITED: 'limited',
}
const SEND_CODE = { BAD_EMAIL: 'bad-email', LIMITED: 'limited' }
const RESET = { CODE: 'code', SHORT: 'short' }
const BROWSER = { FAILED: 'failed' }

/** Signs in through the main process, which alone holds the session's token. */
export const accountAdapter: AuthAdapter = {
  async signedIn() {
    const answer = await bridge.account.signedIn()
    if (answer.ok) {
      defaultToaster.dismiss(LOCKED)
      return answer.value
    }
    defaultToaster.error({
      id: LOCKED,
      title: "This computer's keychain doesn't answer.",
      description: 'Your sign-in is in it. Unlock it, and harborloom goes on by itself.',
      action: { label: 'Sign in again', onAction: () => fire(bridge.account.signOut()) },
      duration: Infinity,
    })
    throw new Error('offline')
  },
  enter: () => fire(bridge.account.enter().then(tellUnsaved)),
  async signIn(email, password, create, name) {
    accepted(await bridge.account.signIn({ email, password, create, ...(name !== undefined && { name }) }), SIGN_IN)
  },
  async sendResetCode(email) {
    accepted(await bridge.account.sendResetCode({ email }), SEND_CODE)
  },
  async resetWithEmailCode(email, code, password) {
    accepted(await bridge.account.resetWithEmailCode({ email, code, password }), RESET)
  },
  async signInWith(provider) {
    accepted(await bridge.account.signInWith({ provider }), BROWSER)
  },
  async guest() {
    accepted(await bridge.account.guest(), {})
  },
  async signOut() {
    await bridge.account.signOut()
  },
}

function tellUnsaved(answer: Answer<'unsaved' | undefined>) {
  if (!answer.ok || !answer.value) return
  defaultToaster.warning({
    title: "This computer couldn't store your sign-in.",
    description: "You're signed in until you quit harborloom.",
    duration: Infinity,
  })
}

function accepted(answer: Answer, words: Readonly<Record<string, string>>) {
  if (!answer.ok) throw new Error(lookUp(words, answer.failure.code) ?? 'offline')
}
