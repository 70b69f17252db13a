/** A guest's account has an address that can't exist. */
export const GUEST_EMAIL_DOMAIN = 'guests.quorvex.invalid'

export const isGuestEmail = (email: string): boolean => email.toLowerCase().endsWith(`@${GUEST_EMAIL_DOMAIN}`)
