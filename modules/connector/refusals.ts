export const notFound = { NOT_FOUND: { status: 404, message: 'No connector with this id' } }
export const notFoundOrRemoved = { ...notFound, REMOVED: { status: 409, message: 'This connector was removed' } }

export const nameTaken = {
  NAME_TAKEN: {
    status: 409,
    message: 'This name is a module’s or the engine’s own, so its tools would read as that module’s commands',
  },
}

export const serverFailed = {
  SERVER_FAILED: { status: 502, message: 'The server didn’t answer, or answered with an error' },
}
export const noAnswer = { NEEDS_SIGN_IN: { status: 401, message: 'The server needs a sign-in' }, ...serverFailed }

/** When an external agent is spoken to. */
export const noAgentAnswer = {
  ...noAnswer,
  SSRF_BLOCKED: { status: 400, message: 'Refused to contact a private, loopback, or non-public address' },
  TIMEOUT: { status: 504, message: 'The external agent timed out before answering' },
}

export const noTask = {
  ...notFoundOrRemoved,
  NOT_A2A: { status: 409, message: 'This connector is not an A2A external agent' },
  TASK_NOT_FOUND: { status: 404, message: 'The external agent has no task with this id' },
  ...noAgentAnswer,
}

export const notOauth = {
  ...notFoundOrRemoved,
  NOT_OAUTH: { status: 409, message: 'This connector doesn’t sign in with OAuth' },
  ...serverFailed,
}
