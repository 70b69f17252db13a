/** Why another picture of a gallery is shown. */
export type ImageStepDetails = { readonly reason: 'trigger-press' | 'step-press' | 'arrow-key' | 'imperative' }
