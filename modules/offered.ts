/** Agents may use the command without asking a person each time, and the command line has it. */
export const offeredFreely = { tool: { needsApproval: false }, cli: true } as const
