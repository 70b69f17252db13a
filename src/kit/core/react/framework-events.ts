/** The events that React attaches for the kit, with its handler property for each. */
export const frameworkEventProps: ReadonlyMap<string, string> = new Map([
  ['click', 'onClick'],
  ['keydown', 'onKeyDown'],
  ['keyup', 'onKeyUp'],
  ['contextmenu', 'onContextMenu'],
  ['pointerdown', 'onPointerDown'],
  ['mousedown', 'onMouseDown'],
  ['pointerup', 'onPointerUp'],
  ['pointermove', 'onPointerMove'],
  ['dblclick', 'onDoubleClick'],
  ['focusin', 'onFocus'],
  ['focusout', 'onBlur'],
  ['input', 'onChange'],
  ['submit', 'onSubmit'],
])
export const frameworkEvents: ReadonlySet<string> = new Set(frameworkEventProps.keys())
