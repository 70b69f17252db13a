export type KeysStatus = {
  /** The system's key events can be heard. */
  readonly available: boolean
  readonly permitted: boolean
}

/** Keys that do something for as long as they are held, also while another application has the focus. */
export type HeldKeys = {
  /** Throws when the accelerator names no key that can be held. */
  hold(accelerator: string, handlers: { readonly down: () => void; readonly up: () => void }): { dispose(): void }
  status(): Promise<KeysStatus>
  askPermission(): void
}
