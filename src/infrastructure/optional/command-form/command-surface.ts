import { partsCatalogId } from '#src/agent/surfaces/catalog/parts-catalog.ts'
import type { A2uiMessage, SurfaceComponent } from '#src/agent/surfaces/surface-messages.ts'
import { MAX_TEXT } from '../../views/format/view-fields.ts'
import type { CommandField } from './command-field.ts'
import type { CommandForm } from './compile-command-form.ts'

export const COMMAND_SURFACE = 'command'
export const SUBMIT = 'submit'

export const fieldId = (index: number) => `field${index}`
const at = (group: string, id: string) => ({ '@path': `/${group}/${id}` })

/** The form as a surface, which agents can fill in too. */
export function commandSurfaceMessages({ fields }: CommandForm, submitLabel: string): readonly A2uiMessage[] {
  const components = [...fields.flatMap(fieldComponents), submitButton(submitLabel)]
  const root: SurfaceComponent = { id: 'root', component: 'Stack', children: components.map(({ id }) => id) }
  const value = {
    values: Object.fromEntries(fields.map((field, index) => [fieldId(index), startValue(field)])),
    included: Object.fromEntries(fields.map(({ required }, index) => [fieldId(index), required])),
  }
  const [version, surfaceId] = ['1.0', COMMAND_SURFACE] as const
  return [
    { version, createSurface: { surfaceId, catalogId: partsCatalogId } },
    { version, updateComponents: { surfaceId, components: [root, ...components] } },
    { version, updateDataModel: { surfaceId, path: '/', value } },
  ]
}

const submitButton = (label: string): SurfaceComponent => ({
  id: SUBMIT,
  component: 'Button',
  label,
  action: { event: { name: SUBMIT, context: { values: { '@path': '/values' }, included: { '@path': '/included' } } } },
})

function fieldComponents(field: CommandField, index: number): readonly SurfaceComponent[] {
  const id = fieldId(index)
  const { required, label, type, description } = field
  const whenIncluded = required ? {} : { visible: at('included', id) }
  const hint = [description, type === 'json' && JSON_HINT].filter(Boolean).join(' ')
  const parts: (SurfaceComponent | false)[] = [
    !required && {
      id: `include${index}`,
      component: 'Checkbox',
      label: `Include ${label}`,
      checked: at('included', id),
    },
    { ...fieldComponent(field, id), label, ...whenIncluded },
    hint !== '' && {
      id: `description${index}`,
      component: 'Text',
      variant: 'caption',
      text: hint,
      ...whenIncluded,
    },
  ]
  return parts.filter(part => part !== false)
}

const JSON_HINT = 'Enter JSON matching the command schema. Sensitive and unrecognized values are hidden in review.'

function fieldComponent(field: CommandField, id: string): SurfaceComponent {
  const { type, choices, secret, multiline, required, minimum, maximum, minLength, maxLength = MAX_TEXT } = field
  const value = at('values', id)
  if (choices) {
    const options = Array.from(new Set(choices), choice => ({
      value: type === 'string' ? String(choice) : JSON.stringify(choice),
      label: String(choice),
    }))
    return { id, component: 'Select', value, options }
  }
  if (type === 'boolean' && !secret) return { id, component: 'Checkbox', checked: value }
  if (isNumber(field) && !secret) {
    const isWhole = type === 'integer'
    return {
      id,
      component: 'NumberInput',
      value,
      required,
      ...(minimum !== undefined && { min: isWhole ? Math.ceil(minimum) : minimum }),
      ...(maximum !== undefined && { max: isWhole ? Math.floor(maximum) : maximum }),
      ...(isWhole && { step: 1 }),
    }
  }
  return {
    id,
    component: 'Input',
    value,
    secret: secret && !multiline,
    multiline: multiline || type === 'json',
    sensitive: secret || type === 'json',
    required,
    ...(minLength !== undefined && { minLength }),
    maxLength: Math.min(maxLength, MAX_TEXT),
  }
}

const isNumber = ({ type }: CommandField) => type === 'number' || type === 'integer'

function startValue(field: CommandField): string | number | boolean | null {
  const { type, choices, secret, initial } = field
  if (!choices && !secret) {
    if (type === 'boolean') return initial === 'true'
    if (isNumber(field)) return initial === undefined ? null : Number(initial)
  }
  return initial ?? ''
}
