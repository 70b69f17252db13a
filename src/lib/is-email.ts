const EMAIL = /^[^\s@]+@[^\s@]+\.[^\s@]+$/

/** Whether a typed text looks like an address; only a mail to it tells for sure. */
export const isEmail = (text: string): boolean => EMAIL.test(text.trim())
