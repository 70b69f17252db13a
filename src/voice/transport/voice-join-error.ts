/** Says to the person in the call why it doesn't work. */
export class VoiceJoinError extends Error {
  override readonly name = 'VoiceJoinError'
  /** They may not be in the call, or not any more. */
  readonly isRefusal: boolean

  constructor(message: string, isRefusal = false) {
    super(message)
    this.isRefusal = isRefusal
  }
}

/** A refusal of the voice server, in its own words if it has any. */
export function sfuHttpError(status: number, message: string | undefined, otherwise: string): VoiceJoinError {
  return new VoiceJoinError(message ?? REFUSALS[status] ?? otherwise, status === 403)
}

const REFUSALS: Readonly<Record<number, string>> = {
  401: 'Sign in first.',
  403: "You can't join this call.",
  503: "Voice isn't set up on this server yet.",
}
