/** What work runs on where nobody chose a model. */
export const defaultModelId = 'anthropic/claude-sonnet-5.5'
