/** How much of the page a popup holds. */
export type ModalKind = boolean | 'pointer' | 'trap-focus'

export type ModalModes = {
  readonly consumeOutsidePress: boolean
  /** Tab stays inside. */
  readonly trapFocus: boolean
  /** The rest of the page is inert and doesn't scroll. */
  readonly inertAndLock: boolean
}

export const modalModes = (modal: ModalKind): ModalModes => ({
  consumeOutsidePress: modal === true || modal === 'pointer',
  trapFocus: modal === true || modal === 'trap-focus',
  inertAndLock: modal === true,
})
