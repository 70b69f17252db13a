import { addToListKey } from '#kit/behaviours/batch-set.ts'
import { defineComponent } from '#kit/core/declaring/define-component.ts'
import { watchFieldsetDisabled } from '#kit/core/input/fieldset-disabled.ts'
import { descriptionId, listId } from './part-ids.ts'

type FieldsetState = {
  disabled: boolean
  /** A fieldset around it disables it too. */
  inherited: boolean
  legends: readonly string[]
  descriptions: readonly string[]
}

const partState = ({ disabled, inherited }: FieldsetState) => ({ disabled: disabled || inherited })
const stateAttributes = (state: FieldsetState) => ({ 'data-disabled': partState(state).disabled ? '' : null })

/** Several fields that belong together. */
export const fieldset = defineComponent({
  name: 'field',
  options: { disabled: 'boolean' },
  state: ({ disabled = false }): FieldsetState => ({ disabled, inherited: false, legends: [], descriptions: [] }),
  sync: ({ disabled = false }) => ({ disabled }),
  api: context => ({
    descriptionId: (key: string) => descriptionId(context.id, context.parts(), key),
    register: (list: 'legends' | 'descriptions', id: string) => addToListKey(context.store, list, id),
  }),
  slots: define => ({
    set: define({
      state: partState,
      attrs: state => ({
        disabled: state.disabled ? '' : null,
        'aria-labelledby': state.legends.join(' ') || null,
        'aria-describedby': state.descriptions.join(' ') || null,
        ...stateAttributes(state),
      }),
      bind: (element, { store }) => watchFieldsetDisabled(element, inherited => store.set({ inherited })),
    }),
    legend: define({
      props: { id: 'id' },
      state: partState,
      attrs: (state, { id }) => ({ id: `${id}-legend`, ...stateAttributes(state) }),
      bind: (element, { api }) => listId(element, id => api.register('legends', id)),
    }),
    description: define({
      props: { id: 'id' },
      state: partState,
      attrs: (state, { key, api }) => ({ id: api.descriptionId(key), ...stateAttributes(state) }),
      bind: (element, { api }) => listId(element, id => api.register('descriptions', id)),
    }),
  }),
  agent: { shown: () => false },
})
