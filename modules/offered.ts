/** Says of a command’s consequence that no page ever sets it off. */
export const onlyBackend = { never: 'Only the backend does this' } as const

/** Agents may use the command without asking a person each time, and the command line has it. */
export const offeredFreely = { tool: { needsApproval: false }, cli: true } as const

/** The same, with the words for what an agent did and what it is doing. */
export const offeredAs = (did: string, doing: string) =>
  ({ tool: { needsApproval: false, did, doing }, cli: true }) as const

/** The same, but a person approves each use by an agent. */
export const offeredOnApproval = (did: string, doing: string) =>
  ({ tool: { needsApproval: true, did, doing }, cli: true }) as const
