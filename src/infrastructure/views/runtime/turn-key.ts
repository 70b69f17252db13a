/** A private relay key of the provider, as it was looked up. */
export type TurnKeyRef = {
  readonly nodeId: string
  readonly keyId: string
  readonly expectedFingerprint: string
}

/** What this computer saw of a relay, and what became of the credentials with which it was tried. */
export type RelayObservation = {
  /** Milliseconds since 1970. */
  readonly observedAt: number
  readonly localCandidateType: 'relay'
  readonly remoteCandidateType: 'relay'
  readonly sentBytes: number
  readonly receivedBytes: number
  readonly cleanup: 'revocation-accepted' | 'expiry-only' | 'unknown'
}
