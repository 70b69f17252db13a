import { createStore } from '#kit/core/state/store.ts'
import type { FieldState } from '../field-control-attributes.ts'
import type { EnclosingField } from '../use-field-control.tsx'

const usual: FieldState = {
  disabled: false,
  name: undefined,
  external: undefined,
  focused: false,
  revealed: true,
  formDisabled: false,
  validity: { valid: true, flags: [], message: '' },
  labels: ['label'],
  descriptions: [],
  errors: [],
  bound: true,
  controlId: null,
  labelable: true,
  namedByContent: false,
  required: false,
}

/** What a field named "field" tells the controls inside it, for tests without the field; the store changes it. */
export function enclosingField(given: Partial<FieldState> = {}) {
  const store = createStore({ ...usual, ...given })
  const handle = {
    get state() {
      return store.get()
    },
    instance: { id: 'field', get: () => store.get(), subscribe: (listener: () => void) => store.subscribe(listener) },
  }
  const field: EnclosingField = { handle, name: 'field', disabled: store.get().disabled }
  return { store, field }
}
