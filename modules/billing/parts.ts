const reason = 'Billing is managed on the settings pages or by the backend’s own jobs'

/** Neither agents nor the command line pay. */
export const unoffered = { tool: { reason }, cli: { reason } } as const

export const unavailable = { UNAVAILABLE: { status: 503, message: 'Billing is not available right now' } }
export const refused = { ...unavailable, REFUSED: { status: 400, message: 'Platform refused that billing request' } }
