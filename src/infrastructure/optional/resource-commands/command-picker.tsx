import * as stylex from '@stylexjs/stylex'
import { OptionSelect } from '#design/choices/option-select.tsx'
import { LabelledField } from '#design/fields/field.tsx'
import { Note } from '#design/type/text.tsx'
import type { CommandCatalog, ResourceCommand } from '../../views/runtime/resource-commands.ts'
import { hasAvailabilityNotice } from './command-notices.tsx'

type PickerProps = {
  readonly catalog: CommandCatalog
  readonly selected: string | undefined
  /** What was searched for. */
  readonly applied: string
  readonly onSelect: (id: string | undefined) => void
}

export function CommandPicker({ catalog, selected, applied, onSelect }: PickerProps) {
  const { operations } = catalog
  if (operations.length === 0) {
    if (hasAvailabilityNotice(catalog)) return null
    return (
      <Note role="status">
        {applied.trim() === ''
          ? 'No executable commands are available for this resource.'
          : 'No commands match this search.'}
      </Note>
    )
  }
  return (
    <LabelledField label="Resource command" {...stylex.props(styles.field)}>
      <OptionSelect
        placeholder="Choose a command"
        options={operations.map(command => ({
          value: command.id,
          label: `${command.title} · ${commandBadge(command)}`,
        }))}
        value={selected ?? null}
        onChoose={onSelect}
      />
    </LabelledField>
  )
}

function commandBadge({ effect, executionPolicy }: ResourceCommand): string {
  if (executionPolicy?.mode === 'blocked') return 'Blocked'
  if (executionPolicy?.effectEvidence === 'unknown') return 'Review required'
  return effect === 'write' ? 'Change' : 'Read'
}

const styles = stylex.create({ field: { maxWidth: '36rem' } })
