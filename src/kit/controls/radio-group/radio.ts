import { defineComponent } from '#kit/core/declaring/define-component.ts'
import { animateIndicator } from '../checkbox/animate-indicator.ts'
import { createRadioApi } from './radio-api.ts'
import { radioGroupState, radioItemAttrs, radioItemState, radioLikeSlots } from './radio-slots.ts'
import { radioLikeOptions, radioLikeState, radioLikeSync } from './radio-state.ts'

/** One choice out of several; each of them is a `root`. */
export const radio = defineComponent({
  name: 'radio',
  options: radioLikeOptions,
  state: radioLikeState,
  sync: radioLikeSync,
  api: context => createRadioApi(context),
  slots: define => {
    const { group, item, input } = radioLikeSlots(define, radioGroupState)
    return {
      group,
      root: item,
      input,
      indicator: define({
        props: { value: { kind: 'string', from: 'root.value' }, keepMounted: 'boolean' },
        present: (state, { key, props }) =>
          props.keepMounted === true || state.value === key || state.exiting.includes(key),
        state: (state, { key, api }) => radioItemState(state, { key, props: api.internal.itemProps(key) }),
        attrs: (state, { key, api }) => radioItemAttrs(state, { key, props: api.internal.itemProps(key) }),
        bind: (element, { key, api, store }) =>
          animateIndicator(element, {
            checked: () => store.get().value === key,
            isChanged: api.isChanged,
            finishExit: () => api.internal.finishExit(key),
            subscribe: listener => store.subscribe(listener),
          }),
      }),
    }
  },
  agent: { actions: ['setValue'], closed: true },
  controlled: ['value'],
})
