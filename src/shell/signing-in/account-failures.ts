/** Why the account operations fail, each in one word, and what a form says about it. */
export type FailureTexts = Readonly<Record<string, string>>

const UNREACHABLE = "Can't reach harborloom. Check your connection and try again."

export const failureText = (error: unknown, texts: FailureTexts): string => {
  const word = error instanceof Error ? error.message : ''
  return (Object.hasOwn(texts, word) && texts[word]) || UNREACHABLE
}

const BAD_EMAIL = "That doesn't look like an email."
const BAD_CODE = "That code doesn't work. It may have been used or run out; ask for a new one."
const NAME_TAKEN = 'That username is taken. Pick another.'
const EMAIL_TAKEN = 'That email already has an account.'

export const signInFailures: FailureTexts = {
  taken: NAME_TAKEN,
  'email-taken': `${EMAIL_TAKEN} Sign in instead.`,
  'bad-email': BAD_EMAIL,
  wrong: "That email and password don't match.",
  short: 'That password is too short.',
  limited: 'A lot of accounts or codes came from this network or device lately. Wait a while, then try again.',
  failed: "That sign-in didn't finish. Try again, or use your email and password.",
}

export const resetFailures: FailureTexts = {
  code: BAD_CODE,
  short: 'That password is too short.',
  'has-email': 'This account has an email, so that code no longer works. Ask for an emailed code instead.',
}

export const claimFailures: FailureTexts = {
  taken: NAME_TAKEN,
  'email-taken': EMAIL_TAKEN,
  'bad-email': BAD_EMAIL,
  invalid: BAD_EMAIL,
  'bad-name': 'Usernames need at least one letter or number.',
  short: 'That password is too short. Use 8 characters or more.',
}

export const addEmailFailures: FailureTexts = { 'email-taken': EMAIL_TAKEN, invalid: BAD_EMAIL }

export const verifyFailures: FailureTexts = {
  code: BAD_CODE,
  'no-email': 'Create your account first, from the banner at the top.',
  limited: "We've sent a lot of codes this minute. Wait a minute, then try again.",
}
