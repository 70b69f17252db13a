const KEY = 'quorvex.last-email'

/** The address with which somebody last signed in here; empty when there is none. */
export function readLastEmail(): string {
  try {
    return localStorage.getItem(KEY) ?? ''
  } catch {
    return '' // no storage
  }
}

export function saveLastEmail(email: string): void {
  try {
    localStorage.setItem(KEY, email.trim())
  } catch {
    // it has to be typed again
  }
}
