import type { EventEmitter } from 'node:events'

export type Provider = 'discord' | 'google'
export type AccountSummary = { readonly name: string | null; readonly email: string | null }

/** The signed-in person's session. Pages never see its token. */
export type DesktopSession = {
  /** Emits `change` whenever somebody signed in or out. */
  readonly account: EventEmitter<{ change: [] }>
  /** The bearer token; null when nobody is signed in. */
  token(): Promise<string | null>
  /** Names this installation to the backend. */
  deviceId(): Promise<string>
  signIn(email: string, password: string): Promise<void>
  signUp(email: string, name: string, password: string): Promise<void>
  sendResetCode(email: string): Promise<void>
  resetWithEmailCode(email: string, code: string, password: string): Promise<void>
  guest(): Promise<void>
  startBrowserSignIn(provider: Provider): Promise<'opened' | 'replaced' | 'signed-in'>
  finishBrowserSignIn(token: string, state: string): Promise<boolean>
  signOut(): Promise<void>
  signedInAccount(): Promise<AccountSummary | null>
}
