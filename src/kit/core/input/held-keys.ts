let pressed: EventTarget | undefined

/**
 * Repeats of a held Enter or Space press nothing that the first stroke didn't press. The focus may have moved meanwhile:
 * into the dialog that the key opened, or back to what opened a menu. Their parts see a default that is prevented.
 */
export function startHeldKeys() {
  document.addEventListener('keydown', onKeyDown, true)
}

/** Whether the event comes from a press that goes on, where each press would undo the one before. */
export const isHeldPress = (event: KeyboardEvent) => event.repeat && isPressKey(event)

function onKeyDown(event: KeyboardEvent) {
  if (!isPressKey(event)) return
  const [target] = event.composedPath()
  if (!event.repeat) pressed = target
  else if (pressed && pressed !== target) event.preventDefault()
}

const isPressKey = ({ key }: KeyboardEvent) => key === 'Enter' || key === ' '
