import type { ComponentProps } from 'react'
import { SelectGroup } from '#kit/menus/select/select-parts.tsx'
import { MwIcon } from '../icons/icon.tsx'
import { OptionSelect } from './option-select.tsx'
import {
  MwSelectContent,
  MwSelectGroupLabel,
  MwSelectItem,
  MwSelectSeparator,
  MwSelectTrigger,
  Select,
} from './select.tsx'

const select = (
  trigger: ComponentProps<typeof MwSelectTrigger> = {},
  root: Partial<ComponentProps<typeof Select>> = {},
) => (
  <Select placeholder="Choose a server" {...root}>
    <MwSelectTrigger aria-label="Server" {...trigger} />
    <MwSelectContent>
      <SelectGroup>
        <MwSelectGroupLabel>Yours</MwSelectGroupLabel>
        <MwSelectItem value="design">
          <MwIcon name="palette" /> Design
        </MwSelectItem>
        <MwSelectItem value="engine">Engine, with a name that is longer than there is room for</MwSelectItem>
      </SelectGroup>
      <MwSelectSeparator />
      <MwSelectItem value="archive" disabled>
        Archive
      </MwSelectItem>
    </MwSelectContent>
  </Select>
)

export const examples = {
  empty: select(),
  chosen: select({}, { defaultValue: 'engine' }),
  hovered: select({ 'data-preview': 'hover' } as object),
  focused: select({ 'data-preview': 'focus' } as object),
  invalid: select({ 'aria-invalid': true }),
  ghost: select({ variant: 'ghost' }, { defaultValue: 'design' }),
  disabled: select({}, { disabled: true }),
  'plain texts': (
    <OptionSelect
      label="How long"
      options={[
        { value: '1', label: 'For 1 hour' },
        { value: '6', label: 'For 6 hours' },
      ]}
      value="1"
      onChoose={() => {}}
    />
  ),
}

export const coveringExamples = { open: select({}, { defaultOpen: true, defaultValue: 'design' }) }
