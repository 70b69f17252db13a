import { escapeIdPart } from '#kit/behaviours/escape-id-part.ts'
import { shortcutAriaKeys } from '#kit/behaviours/shortcut-keys.ts'
import { type DefineSlot, kind } from '#kit/core/declaring/declaration.ts'
import { defineComponent } from '#kit/core/declaring/define-component.ts'
import { createToastApi } from './toast-api.ts'
import { findItem } from './toast-items.ts'
import type { ToastPress } from './toast-record.ts'
import { focusKeys, fromOptions, hasVisible, isExpanded, toastOptions, type ToastState } from './toast-state.ts'

type Api = ReturnType<typeof createToastApi>

/** The region that shows a toaster's toasts. */
export const toast = defineComponent({
  name: 'toast',
  options: toastOptions,
  state: (options): ToastState => ({
    ...fromOptions(options),
    items: [],
    hovered: false,
    focused: false,
    buttons: {},
  }),
  sync: fromOptions,
  api: createToastApi,
  slots: define => ({
    region: define({
      role: state => (hasVisible(state) ? 'region' : null),
      state: state => ({
        side: state.side,
        align: state.align,
        expanded: isExpanded(state),
        toasts: state.items,
      }),
      attrs: state => {
        const keys = focusKeys(state)
        const isShown = hasVisible(state)
        return {
          'aria-label': isShown ? state.label : null,
          'aria-keyshortcuts': isShown && keys ? shortcutAriaKeys(keys) : null,
          'data-side': state.side,
          'data-align': state.align,
          'data-expanded': isExpanded(state) ? '' : null,
        }
      },
      on: { keydown: (event, { api }) => api.internal.keydown(event) },
      bind: (element, { api }) => api.internal.bindRegion(element),
    }),
    list: define({}),
    root: define({
      present: ({ items }, { key }) => findItem(items, key) !== undefined,
      focus: 'tab-stop',
      state: (state, { key }) => {
        const item = findItem(state.items, key)
        return {
          type: item?.toast.type ?? 'default',
          index: item?.index ?? 0,
          front: item?.index === 0,
          expanded: isExpanded(state),
          leaving: item?.leaving ?? true,
        }
      },
      attrs: (state, { key }) => {
        const item = findItem(state.items, key)
        return {
          tabindex: '0',
          'data-type': item?.toast.type,
          'data-front': item?.index === 0 ? '' : null,
          'data-expanded': isExpanded(state) ? '' : null,
          style: item?.toast.dismissible === false ? null : 'touch-action:none',
        }
      },
      on: {
        keydown: (event, { api, key, store }) => {
          const item = findItem(store.get().items, key)
          if (event.key !== 'Escape' || !item || item.toast.dismissible === false) return
          event.preventDefault()
          api.internal.close(key, 'escape-key', event)
        },
      },
      bind: (element, { api, key }) => api.internal.bindToast(element, key),
    }),
    title: textSlot(define, 'title'),
    description: textSlot(define, 'description'),
    action: buttonSlot(define, 'action'),
    close: buttonSlot(define, 'close-press'),
  }),
  agent: { actions: ['pause'], shown: hasVisible },
})

type Define = DefineSlot<ToastState, Api>

/** A text that names or describes its toast while it is there. */
function textSlot(define: Define, name: 'title' | 'description') {
  return define({
    attrs: (_state, { id, key }) => ({ id: `${id}-${escapeIdPart(key)}-${name}` }),
    bind: (_element, { api, key }) => {
      api.internal.relabel(key)
      return () => void setTimeout(() => api.internal.relabel(key))
    },
  })
}

const IDLE = { pending: false, error: undefined }

function buttonSlot(define: Define, reason: 'action' | 'close-press') {
  return define({
    props: {
      toast: 'string',
      action: kind<ToastPress>('action'),
      dismiss: 'boolean',
      href: 'string',
    },
    focus: 'native',
    state: ({ buttons }, { key }) => {
      const { pending, error } = buttons[key] ?? IDLE
      return { pending, error }
    },
    attrs: ({ buttons }, { key, props }) => {
      const isPending = buttons[key]?.pending ? 'true' : null
      return {
        type: props.href === undefined ? 'button' : null,
        href: props.href,
        'data-pending': isPending && '',
        'aria-busy': isPending,
        'aria-disabled': isPending,
      }
    },
    press: ({ api, key, props }, event) => {
      const { toast: id = '', action, dismiss = true } = props
      api.internal.press({ key, toast: id, reason, action, dismisses: dismiss }, event)
    },
  })
}
