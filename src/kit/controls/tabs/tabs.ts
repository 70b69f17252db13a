import { orientationOf } from '#kit/behaviours/roving-keys.ts'
import { itemIconSlot } from '#kit/collections/list-parts/item-icon-slot.ts'
import { kind, type OptionValues } from '#kit/core/declaring/declaration.ts'
import { defineComponent } from '#kit/core/declaring/define-component.ts'
import { directAttrs, liveAttrs } from '#kit/core/parts/live-attributes.ts'
import type { ChangeDetails } from '#kit/core/state/change.ts'
import { partSelects } from '#kit/core/state/selections.ts'
import { panelHiddenAttrs } from '#kit/overlays/find-in-page/watch-findable.ts'
import type { ElementKind } from '../button/button-element.ts'
import { bindIndicator } from './bind-indicator.ts'
import { bindPanel } from './bind-panel.ts'
import type { ActivationDirection } from './item-geometry.ts'
import { createTabsApi } from './tabs-api.ts'
import { panelId, tabId } from './tabs-ids.ts'

const options = {
  value: 'string',
  defaultValue: 'string',
  onValueChange: kind<(value: string, details: ChangeDetails) => void>('callback'),
  orientation: kind<'horizontal' | 'vertical'>('string'),
  /** Whether arrow keys select the tab that they reach, or only focus it. */
  activation: kind<'automatic' | 'manual'>('string'),
  loop: 'boolean',
  /** The browser's search finds what closed panels hold. */
  hiddenUntilFound: 'boolean',
  controller: 'value',
} as const
export type TabsOptions = typeof options

const fromOptions = ({ orientation, hiddenUntilFound }: OptionValues<TabsOptions>) => ({
  orientation: orientationOf(orientation, 'horizontal'),
  hiddenUntilFound: hiddenUntilFound ?? false,
})
export type TabsState = ReturnType<typeof fromOptions> & {
  value: string | null
  /** The way to the selected tab from the one before it. */
  direction: ActivationDirection
  /** Values whose panels are leaving. */
  exiting: readonly string[]
  /** Values whose panels stay because an agent took the person away from them. */
  kept: readonly string[]
  stop: string | null
  /** Values that have a panel. */
  panels: readonly string[]
  /** What kind of element each tab is; a button where nothing is noted. */
  elements: Readonly<Record<string, ElementKind>>
}

const directionAttrs = ({ orientation, direction }: TabsState) => ({
  'data-orientation': orientation,
  'data-activation-direction': direction,
})

/** One panel at a time, chosen by its tab. */
export const tabs = defineComponent({
  name: 'tabs',
  options,
  state: (given): TabsState => ({
    ...fromOptions(given),
    value: given.value ?? given.defaultValue ?? null,
    direction: 'none',
    exiting: [],
    kept: [],
    stop: null,
    panels: [],
    elements: {},
  }),
  sync: given => (given.value === undefined ? fromOptions(given) : { ...fromOptions(given), value: given.value }),
  live: ['panels'],
  api: context => createTabsApi(context),
  slots: define => ({
    root: define({
      state: ({ value, orientation, direction }) => ({ value, orientation, direction }),
      attrs: directionAttrs,
    }),
    list: define({
      role: 'tablist',
      keys: ({ orientation }) => [
        ...(orientation === 'vertical' ? ['ArrowDown', 'ArrowUp'] : ['ArrowRight', 'ArrowLeft']),
        'Home',
        'End',
        'Enter',
        'Space',
      ],
      state: ({ orientation }) => ({ orientation }),
      attrs: state => ({
        'aria-orientation': state.orientation === 'vertical' ? 'vertical' : null,
        ...directionAttrs(state),
      }),
      on: { keydown: (event, { api }) => api.internal.onKeyDown(event) },
    }),
    tab: define({
      props: { value: 'key', disabled: 'boolean' },
      role: 'tab',
      focus: 'roving',
      selects: partSelects({
        value: ({ key }) => [key, null],
        stop: ({ key }) => [key, null],
        panels: ({ key }) => [key],
        elements: ({ key }) => [key],
        exiting: [],
        kept: [],
        hiddenUntilFound: [],
      }),
      state: (state, { key, props, api }) => ({
        selected: api.internal.shows(state, key),
        disabled: props.disabled ?? false,
      }),
      attrs: (state, { id, key, props, api }) => {
        // Asked first: until the tabs are known, the one that Tab reaches is also the selected one.
        const tabindex = api.internal.roving.tabIndex(state, { key, props })
        const selected = api.internal.shows(state, key)
        return {
          id: tabId(id, key),
          type: (state.elements[key] ?? 'button') === 'button' ? 'button' : null,
          tabindex,
          'aria-selected': String(selected),
          'aria-disabled': props.disabled ? 'true' : null,
          'data-selected': selected ? '' : null,
          'data-disabled': props.disabled ? '' : null,
          ...directionAttrs(state),
        }
      },
      live: liveAttrs(({ panels }: TabsState, { id, key }) => ({
        'aria-controls': panels.includes(key) ? panelId(id, key) : null,
      })),
      press: ({ el, key, props, api }, event) => {
        if (props.disabled) event.preventDefault()
        else if (el) api.internal.press(key, event, el)
      },
      bind: (element, part) => part.api.internal.bindTab(element, part),
    }),
    'tab-icon': define(itemIconSlot({ item: '[role="tab"]', list: '[role="tablist"]' })),
    indicator: define({
      props: { followHover: 'boolean' },
      role: 'presentation',
      selects: partSelects({ stop: [], exiting: [], kept: [], panels: [], elements: [], hiddenUntilFound: [] }),
      state: ({ orientation, direction }) => ({ orientation, direction }),
      attrs: directionAttrs,
      // Styles must know the direction when the indicator moves, which is before the next render.
      direct: directAttrs(['data-activation-direction']),
      bind: bindIndicator,
    }),
    panel: define({
      props: {
        value: 'key',
        /** The panel stays in the document while it is closed. */
        keepMounted: 'boolean',
        /** And the browser's search finds what it holds. */
        hiddenUntilFound: 'boolean',
      },
      role: 'tabpanel',
      selects: partSelects({
        value: ({ key }) => [key, null],
        exiting: ({ key }) => [key],
        kept: ({ key }) => [key],
        stop: [null],
        panels: [],
        elements: [],
      }),
      present: (state, { key, props, api }) =>
        !!props.keepMounted ||
        (props.hiddenUntilFound ?? state.hiddenUntilFound) ||
        api.internal.shows(state, key) ||
        state.exiting.includes(key) ||
        state.kept.includes(key),
      state: (state, { key, api }) => ({ selected: api.internal.shows(state, key) }),
      attrs: (state, { id, key, props, api }) => {
        const selected = api.internal.shows(state, key)
        const isShown = selected || state.exiting.includes(key)
        return {
          id: panelId(id, key),
          'aria-labelledby': tabId(id, key),
          ...panelHiddenAttrs(isShown, props.hiddenUntilFound ?? state.hiddenUntilFound),
          'data-selected': selected ? '' : null,
          ...directionAttrs(state),
        }
      },
      bind: bindPanel,
    }),
  }),
  agent: { actions: ['setValue'], closed: true, reveals: true },
})
