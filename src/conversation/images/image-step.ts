/** Why another picture of a gallery is shown. */
export type ImageStep = {
  /** How many pictures further on. */
  readonly delta: number
  readonly reason: 'trigger-press' | 'step-press' | 'arrow-key' | 'imperative'
}
