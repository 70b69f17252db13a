const EMAILED_CODE = /^\d{6}$/
const MIN_ADMIN_CODE_CHARS = 16
const MIN_PASSWORD_CHARS = 8

/** Six digits come by e-mail. A server's owner or admin makes longer codes, which may be typed with dashes. */
export const isEmailedCode = (text: string): boolean => EMAILED_CODE.test(text.trim())
export const isResetCode = (text: string): boolean =>
  isEmailedCode(text) || text.replace(/[^a-z\d]/gi, '').length >= MIN_ADMIN_CODE_CHARS

export const isNewPassword = (text: string): boolean => text.length >= MIN_PASSWORD_CHARS
