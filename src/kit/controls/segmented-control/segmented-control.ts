import { orientationOf } from '#kit/behaviours/roving-keys.ts'
import { kind } from '#kit/core/declaring/declaration.ts'
import { defineComponent } from '#kit/core/declaring/define-component.ts'
import { createRadioApi } from '../radio-group/radio-api.ts'
import { radioGroupState, radioLikeSlots } from '../radio-group/radio-slots.ts'
import { radioLikeOptions, type RadioLikeState, radioLikeState, radioLikeSync } from '../radio-group/radio-state.ts'
import type { ActivationDirection } from '../tabs/item-geometry.ts'
import { bindSegmentIndicator } from './bind-segment-indicator.ts'

export type SegmentedControlState = RadioLikeState & {
  orientation: 'horizontal' | 'vertical'
  /** The way to the chosen item from the one before it. */
  direction: ActivationDirection
}

/** A row of buttons of which one is chosen, with an indicator that moves there. */
export const segmentedControl = defineComponent({
  name: 'segmented-control',
  options: { ...radioLikeOptions, orientation: kind<'horizontal' | 'vertical'>('string') },
  state: (options): SegmentedControlState => ({
    ...radioLikeState(options),
    orientation: orientationOf(options.orientation, 'horizontal'),
    direction: 'none',
  }),
  sync: options => ({
    ...radioLikeSync(options),
    orientation: orientationOf(options.orientation, 'horizontal'),
  }),
  api: context => createRadioApi(context, { group: 'root', item: 'item' }),
  slots: define => {
    const { group, item, input } = radioLikeSlots(define, state => ({
      ...radioGroupState(state),
      orientation: state.orientation,
    }))
    return {
      root: group,
      item,
      input,
      indicator: define({
        props: { followHover: 'boolean' },
        role: 'presentation',
        state: ({ value, orientation, direction }) => ({ value, orientation, direction }),
        attrs: ({ orientation, direction }) => ({
          'data-orientation': orientation,
          'data-activation-direction': direction,
        }),
        bind: bindSegmentIndicator,
      }),
    }
  },
  agent: { actions: ['setValue'], closed: true },
  controlled: ['value'],
})
