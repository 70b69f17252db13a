/** The longest texts that sign-in takes, in forms as in the main process. */
export const MAX_EMAIL_LENGTH = 254
export const MAX_USERNAME_LENGTH = 64
export const MAX_PASSWORD_LENGTH = 128
