export const noServer = { NOT_FOUND: { status: 404, message: 'No server with this id' } }
export const notAllowed = { NOT_ALLOWED: { status: 403, message: 'The caller can’t do this to this member' } }
export const ownerStays = {
  OWNER_STAYS: { status: 409, message: 'The owner of a server can’t leave it, be removed or be banned' },
}
export const unclaimed = { ACCOUNT_NOT_CLAIMED: { status: 403, message: 'Finish setting up your account first' } }
