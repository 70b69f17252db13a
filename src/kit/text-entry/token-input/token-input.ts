import { defineComponent } from '#kit/core/declaring/define-component.ts'
import { watchFormDisabled } from '#kit/core/input/fieldset-disabled.ts'
import { bridgeNativeInput, visuallyHiddenStyle } from '#kit/core/input/form-bridges.ts'
import { liveAttrs } from '#kit/core/parts/live-attributes.ts'
import { partSelects } from '#kit/core/state/selections.ts'
import { bindTokenEditor } from './bind-token-editor.ts'
import { flagAttributes } from '../text-field-slot.ts'
import { createTokenInputApi } from './token-input-api.ts'
import {
  initialState,
  isEditable,
  stateOfOptions,
  tokenInputOptions,
  type TokenInputState,
} from './token-input-state.ts'
import { onTokenInputKey } from './token-keys.ts'
import { type Token, tokensIn } from './token-value.ts'

const NO_TOKEN: Token = { id: '', type: '', value: '', label: '' }

/** A text field whose text holds mentions and other tokens. */
export const tokenInput = defineComponent({
  name: 'token-input',
  options: tokenInputOptions,
  state: initialState,
  sync: stateOfOptions,
  live: ['selected'],
  api: createTokenInputApi,
  slots: define => ({
    editor: define({
      props: { placeholder: 'string' },
      role: 'textbox',
      focus: 'native',
      selects: partSelects({ value: [] }),
      state: editorState,
      attrs: (state, { id, props }) => {
        const flags = editorState(state)
        return {
          id: `${id}-editor`,
          'aria-multiline': 'true',
          // A read-only editor's text can still be selected and copied.
          contenteditable: String(!flags.disabled),
          'aria-placeholder': props.placeholder,
          'aria-disabled': flags.disabled ? 'true' : null,
          'aria-readonly': flags.readOnly ? 'true' : null,
          'aria-required': state.required ? 'true' : null,
          ...flagAttributes(flags),
        }
      },
      on: { keydown: (event, { el, api }) => el && onTokenInputKey(event, el, api) },
      bind: (element, { api, store }) => {
        const stops = [bindTokenEditor(element, api, store), watchFormDisabled(element, store)]
        return () => stops.forEach(stop => stop())
      },
    }),
    token: define({
      props: { token: 'string' },
      // A change of any token raises `hosts`, so that typing renders none of them.
      selects: partSelects({ value: [] }),
      state: (state, { props }) => {
        const token = tokenOf(state, props.token)
        return { token, selected: isSelected(state, token.id), ...tokenFlags(state, token) }
      },
      attrs: (state, { props }) => {
        const token = tokenOf(state, props.token)
        return { 'data-token-type': token.type, ...flagAttributes(tokenFlags(state, token)) }
      },
      live: liveAttrs((state, { key }) => ({ 'data-selected': isSelected(state, key) ? '' : null })),
    }),
    'token-remove': define({
      props: { token: { kind: 'string', from: 'token' } },
      attrs: state => ({ 'aria-hidden': 'true', ...flagAttributes(editability(state)) }),
      on: { pointerdown: keepFocus, mousedown: keepFocus },
      press: ({ api, props, store }, event) => {
        if (props.token && isEditable(store.get())) api.removeToken(props.token, { reason: 'remove-press', event })
      },
    }),
    'form-input': define({
      selects: partSelects({ value: [] }),
      attrs: (state, { id }) => ({
        id: `${id}-form-input`,
        name: state.name,
        form: state.form,
        required: state.required ? '' : null,
        disabled: state.disabled ? '' : null,
        'aria-hidden': 'true',
        tabindex: '-1',
        style: visuallyHiddenStyle,
      }),
      bind: (element, { api, store }) => {
        if (!(element instanceof HTMLTextAreaElement)) return undefined
        return bridgeNativeInput(element, {
          value: api.getText,
          subscribe: listener => store.subscribe(listener),
          focus: api.focus,
          reset: api.internal.reset,
          disabled: formDisabled => store.set({ formDisabled }),
        })
      },
    }),
  }),
  agent: { actions: ['setValue', 'insert', 'removeToken', 'clear'] },
})

function editability({ disabled, formDisabled, readOnly }: TokenInputState) {
  return { disabled: disabled || formDisabled, readOnly }
}

function editorState(state: TokenInputState) {
  return { empty: state.empty, ...editability(state) }
}

function tokenFlags(state: TokenInputState, { status }: Token) {
  return { pending: status === 'pending', unresolved: status === 'unresolved', ...editability(state) }
}

function tokenOf({ value }: TokenInputState, id: string | undefined): Token {
  return tokensIn(value).find(token => token.id === id) ?? NO_TOKEN
}

function isSelected({ selected }: TokenInputState, id: string): boolean {
  return selected.split(' ').includes(id)
}

function keepFocus(event: Event) {
  event.preventDefault()
}
