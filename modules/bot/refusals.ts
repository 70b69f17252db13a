export const notYours = { NOT_FOUND: { status: 404, message: 'No bot of yours with this id' } }
export const noLink = { NOT_FOUND: { status: 404, message: 'This bot link doesn’t work' } }
export const nameTaken = { NAME_TAKEN: { status: 409, message: 'A bot with this name is already in that place' } }
export const noPlace = { PLACE_NOT_FOUND: { status: 404, message: 'No place the caller can see with this id' } }

/** When a bot is made somewhere. */
export const cannotMake = {
  ...nameTaken,
  ...noPlace,
  NOT_ALLOWED: { status: 403, message: 'The caller doesn’t hold can_create_bots where the bot would go' },
  NO_PLACE: { status: 409, message: 'The caller has no place to put a bot in yet' },
}
