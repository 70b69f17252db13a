import type { Attributes } from '#kit/core/parts/part.ts'
import type { Store } from '#kit/core/state/store.ts'
import { writeAttrs } from '#kit/core/parts/write-attributes.ts'
import type { EditorAdapter, EditorEvent } from '../editor-adapter.ts'
import type { TriggerMenuState } from './trigger-menu-state.ts'

const OWNER = 'trigger-menu'
/** The state keys that the editor's attributes tell of. */
const TOLD = ['open', 'listed', 'highlighted', 'navigated', 'mounts']

type Handlers = {
  readonly onChange: (event: EditorEvent) => void
  readonly onKeyDown: (event: KeyboardEvent) => void
  readonly attributes: () => Attributes
}

/** Ties the menu to its editor: a field of its own, else the one that the page gives. */
export function createEditorLink(store: Store<TriggerMenuState>, handlers: Handlers) {
  let own: EditorAdapter | undefined
  let isStarted = false
  let linked: EditorAdapter | undefined
  let unlink: (() => void) | undefined

  const current = () => own ?? store.get().editor
  const update = () => {
    const next = isStarted ? current() : undefined
    if (next === linked) return
    unlink?.()
    linked = next
    // The menu's own field is one of its parts, which has the rest already.
    unlink = next && (next === own ? next.subscribe(handlers.onChange) : linkEditor(next, store, handlers))
  }
  return {
    current,
    setOwn: (editor: EditorAdapter | undefined) => {
      own = editor
      update()
    },
    start: (): (() => void) => {
      isStarted = true
      update()
      const stop = store.subscribe((_live, _quiet, changed) => changed.includes('editor') && update())
      return () => {
        isStarted = false
        stop()
        update()
      }
    },
  }
}

function linkEditor(editor: EditorAdapter, store: Store<TriggerMenuState>, handlers: Handlers): () => void {
  let element: HTMLElement | undefined
  const onKeyDown = (event: KeyboardEvent) => {
    if (event.target instanceof Node && element?.contains(event.target)) handlers.onKeyDown(event)
  }
  const release = () => {
    if (!element) return
    writeAttrs(element, {}, OWNER)
    element.ownerDocument.removeEventListener('keydown', onKeyDown, true)
  }
  const tell = () => {
    if (element) writeAttrs(element, handlers.attributes(), OWNER)
  }
  /** The editor's element comes and goes with its page. */
  const follow = () => {
    if (editor.element === element) return
    release()
    element = editor.element
    // The menu is asked before the editor, for which a handled Enter must be none.
    element?.ownerDocument.addEventListener('keydown', onKeyDown, true)
    tell()
  }
  follow()
  const stops = [
    editor.subscribe(event => {
      follow()
      handlers.onChange(event)
    }),
    store.subscribe((_live, _quiet, changed) => changed.some(key => TOLD.includes(key)) && tell()),
  ]
  return () => {
    stops.forEach(stop => stop())
    release()
  }
}
