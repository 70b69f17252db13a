import { deriveFromOptions } from '#kit/core/declaring/derive.ts'
import { kind, type OptionValues } from '#kit/core/declaring/declaration.ts'
import { defineComponent } from '#kit/core/declaring/define-component.ts'
import { createFieldApi, fieldOptions } from './field-api.ts'
import { fieldControlAttrs, type FieldState, fieldStatus, fieldStatusAttributes } from './field-control-attributes.ts'
import { type ErrorMatch, errorShows } from './field-errors.ts'
import { VALID } from './field-validity.ts'
import { listId } from './part-ids.ts'

const fromOptions = ({ name, disabled, invalid }: OptionValues<typeof fieldOptions>) => ({
  name,
  disabled: disabled ?? false,
  external: invalid,
})

/** One form control with its labels, descriptions and errors. */
export const field = defineComponent({
  name: 'field',
  options: fieldOptions,
  state: (options): FieldState => ({
    ...fromOptions(options),
    focused: false,
    revealed: false,
    formDisabled: false,
    validity: VALID,
    labels: [],
    descriptions: [],
    errors: [],
    bound: false,
    controlId: null,
    labelable: true,
    namedByContent: false,
    required: false,
  }),
  sync: fromOptions,
  api: context => {
    // Once the page says itself what is invalid, or no longer does, nothing has been submitted yet.
    deriveFromOptions(context, ['revealed'], ({ external }, state) =>
      (external === undefined) === (state.external === undefined) ? undefined : { revealed: false },
    )
    return createFieldApi(context)
  },
  slots: define => ({
    root: define({
      state: fieldStatus,
      attrs: fieldStatusAttributes,
      bind: (element, { api }) => api.internal.bindRoot(element),
    }),
    label: define({
      props: { id: 'id' },
      state: fieldStatus,
      attrs: (state, { id }) => ({
        id: `${id}-label`,
        for: state.labelable ? (state.controlId ?? `${id}-control`) : null,
        ...fieldStatusAttributes(state),
      }),
      press: ({ el, api }, event) => el && api.activate(event, el),
      bind: (element, { api }) => listId(element, id => api.internal.register('labels', id)),
    }),
    description: define({
      props: { id: 'id' },
      state: fieldStatus,
      attrs: (state, { key, api }) => ({ id: api.internal.descriptionId(key), ...fieldStatusAttributes(state) }),
      bind: (element, { api }) => listId(element, id => api.internal.register('descriptions', id)),
    }),
    error: define({
      props: { id: 'id', match: kind<ErrorMatch>('value') },
      present: (state, { props }) => errorShows(state, props.match),
      state: state => ({ ...fieldStatus(state), message: state.validity.message }),
      attrs: (state, { key, api }) => ({ id: api.internal.errorId(state, key), ...fieldStatusAttributes(state) }),
      bind: (element, { key, api }) => {
        const stops = [
          listId(element, id => api.internal.register('errors', id)),
          api.internal.holdError(element, key),
          api.internal.announce(element),
        ]
        return () => stops.forEach(stop => stop())
      },
    }),
    /** For a page that renders the control as a part, in place of one that the field finds. */
    control: define({
      state: fieldStatus,
      attrs: (state, { id }) => fieldControlAttrs(id, state, {}),
      bind: (element, { api }) => api.internal.adopt(element),
    }),
  }),
  agent: { shown: ({ errors }) => errors.length > 0 },
})
