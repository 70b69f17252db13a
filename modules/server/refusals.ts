export const notFound = { NOT_FOUND: { status: 404, message: 'No server with this id' } }

export const notFoundOrBadState = {
  ...notFound,
  INVALID_STATE: { status: 409, message: 'The server is not in a state that allows this change' },
}
