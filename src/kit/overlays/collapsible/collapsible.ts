import { falseIfUnset } from '#kit/behaviours/batch-set.ts'
import { openAttrs } from '#kit/behaviours/state-attributes.ts'
import { kind } from '#kit/core/declaring/declaration.ts'
import { defineComponent } from '#kit/core/declaring/define-component.ts'
import { watchFormDisabled } from '#kit/core/input/fieldset-disabled.ts'
import { directAttrs } from '#kit/core/parts/live-attributes.ts'
import { startModality } from '#kit/core/input/modality.ts'
import { onPartProps } from '#kit/core/parts/part.ts'
import { panelHiddenAttrs } from '../find-in-page/watch-findable.ts'
import { animateCollapsible } from './animate-collapsible.ts'
import { type CollapsibleState, createCollapsibleApi } from './collapsible-api.ts'

const partState = ({ open, disabled, formDisabled }: CollapsibleState) => ({ open, disabled: disabled || formDisabled })
const stateAttrs = (state: CollapsibleState) => ({
  ...openAttrs(state.open),
  'data-disabled': partState(state).disabled ? '' : null,
})

/** A trigger that shows and hides a panel below it. */
export const collapsible = defineComponent({
  name: 'collapsible',
  options: {
    open: 'boolean',
    defaultOpen: 'boolean',
    onOpenChange: 'callback',
    onOpenChangeComplete: kind<(open: boolean) => void>('callback'),
    disabled: 'boolean',
    controller: kind<object>('value'),
  },
  state: ({ open, defaultOpen, disabled }): CollapsibleState => ({
    open: open ?? defaultOpen ?? false,
    disabled: disabled ?? false,
    formDisabled: false,
    exiting: false,
    panel: null,
  }),
  sync: ({ open, disabled = false }) => (open === undefined ? { disabled } : { disabled, open }),
  asleep: ({ open, defaultOpen, controller }) => open === undefined && !defaultOpen && !controller,
  api: context => createCollapsibleApi(context),
  slots: define => ({
    root: define({
      state: partState,
      attrs: stateAttrs,
      asleep: (element, { store }) => {
        startModality()
        return watchFormDisabled(element, store)
      },
    }),
    trigger: define({
      focus: 'tab-stop',
      state: partState,
      attrs: (state, { id }) => ({
        id: `${id}-trigger`,
        type: 'button',
        'aria-expanded': String(state.open),
        'aria-controls': (state.panel ?? state.open) ? `${id}-panel` : null,
        'aria-disabled': partState(state).disabled ? 'true' : null,
        ...stateAttrs(state),
      }),
      direct: directAttrs(['aria-controls']),
      on: { keydown: pressByKey },
      press: ({ el, store, api }, event) => {
        if (partState(store.get()).disabled) return event.preventDefault()
        if (el && !el.matches(':focus')) el.focus({ preventScroll: true })
        api.toggle({ reason: 'trigger-press', event })
      },
      asleep: element => {
        startModality()
        makeButton(element)
      },
      bind: (_, { store }) => falseIfUnset(store, 'panel'),
    }),
    panel: define({
      props: {
        /** The panel stays in the document while it is closed. */
        keepMounted: 'boolean',
        /** And the browser's search finds what it holds. */
        hiddenUntilFound: 'boolean',
      },
      present: ({ open, exiting }, { props }) => open || exiting || !!props.keepMounted || !!props.hiddenUntilFound,
      state: partState,
      attrs: (state, { id, props }) => ({
        id: `${id}-panel`,
        ...panelHiddenAttrs(state.open || state.exiting, !!props.hiddenUntilFound),
        ...stateAttrs(state),
      }),
      // The browser may find something in it before anybody has pressed the trigger.
      asleep: (_, { owner }) => owner.sleep?.wake(),
      bind: (element, part) => {
        const { store, api } = part
        const { internal } = api
        const unregister = internal.registerPanel()
        const stop = animateCollapsible(element, {
          ...internal,
          size: ({ style }, height, width) => {
            style.setProperty('--collapsible-panel-height', height)
            style.setProperty('--collapsible-panel-width', width)
          },
          isOpen: api.isOpen,
          isExiting: () => store.get().exiting,
          isFindable: () => !!part.props.hiddenUntilFound,
          reveal: event => api.open({ reason: 'find-in-page', event }),
          subscribe: listener => {
            const ends = [store.subscribe(listener), onPartProps(part, listener)]
            return () => ends.forEach(end => end())
          },
        })
        return () => {
          stop()
          unregister()
        }
      },
    }),
  }),
  agent: { actions: ['setOpen'], reveals: true },
})

/** A trigger that isn't a button works like one. */
function makeButton(element: HTMLElement) {
  if (element.localName === 'button') return
  if (!element.hasAttribute('role')) element.setAttribute('role', 'button')
  if (!element.matches('a[href], [tabindex]')) element.tabIndex = 0
}

function pressByKey(event: KeyboardEvent, { el }: { readonly el: HTMLElement | undefined }) {
  if (!el || event.target !== el || el.localName === 'button') return
  const isPress = event.key === ' ' || event.key === 'Enter'
  // A link follows Enter by itself, and Space only when it poses as a button.
  const isLink = el.matches('a[href]')
  if (!isPress || (isLink && (event.key === 'Enter' || el.getAttribute('role') !== 'button'))) return
  event.preventDefault()
  el.click()
}
