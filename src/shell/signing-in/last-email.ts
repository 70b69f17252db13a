import { readStored, store } from '#src/lib/stored-text.ts'

const KEY = 'quorvex.last-email'

/** The address with which somebody last signed in here; empty when there is none. */
export const readLastEmail = (): string => readStored(KEY) ?? ''

export const saveLastEmail = (email: string): void => store(KEY, email.trim())
