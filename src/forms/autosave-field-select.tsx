import type { SelectRootProps } from '#kit/menus/select/select-parts.tsx'
import { Select } from '#design/choices/select.tsx'
import { useAutosaveField } from './autosave-field.tsx'

type SelectProps<Value> = Omit<SelectRootProps<Value>, 'value' | 'defaultValue' | 'onValueChange' | 'multiple'>

/** Apart from the fields for text: a conversation's title has one of those, and needs no menus. */
export function AutosaveFieldSelect<Value = string>({ readOnly, ...rest }: SelectProps<Value>) {
  const { draft, status, save } = useAutosaveField('AutosaveFieldSelect')
  return (
    <Select<Value>
      {...rest}
      value={draft as Value}
      readOnly={readOnly || status === 'saving'}
      onValueChange={value => save(value)}
    />
  )
}
