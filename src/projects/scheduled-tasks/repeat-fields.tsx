import { OptionSelect } from '#design/choices/option-select.tsx'
import { LabelledField, MwFieldDescription } from '#design/fields/field.tsx'
import { Input } from '#design/fields/input.tsx'
import { FormHint } from '#src/forms/form-notes.tsx'
import { pickRepeatKind, repeatKinds, type ScheduledTaskDraft, weekdayNames } from './task-draft.ts'

type RepeatFieldsProps = {
  readonly draft: ScheduledTaskDraft
  readonly onChange: (draft: ScheduledTaskDraft) => void
}

/** When a task runs. */
export function RepeatFields({ draft, onChange }: RepeatFieldsProps) {
  const { kept, schedule, timeZone } = draft
  return (
    <>
      <LabelledField label="Repeats">
        <OptionSelect
          label="Repeats"
          placeholder="Kept as it is"
          options={repeatKinds.map(({ id, label }) => ({ value: id, label }))}
          value={kept ? null : schedule}
          onChoose={picked => onChange(pickRepeatKind(draft, picked))}
        />
      </LabelledField>
      {!kept && <TimeFields draft={draft} onChange={onChange} />}
      <FormHint>Times are in {timeZone}.</FormHint>
    </>
  )
}

function TimeFields({ draft, onChange }: RepeatFieldsProps) {
  const { schedule, minute, time, weekday, cron } = draft
  if (schedule === 'hour') {
    return (
      <LabelledField label="Minute past the hour">
        <Input
          type="number"
          name="minute"
          min={0}
          max={59}
          value={minute}
          onValueChange={value => onChange({ ...draft, minute: value })}
        />
      </LabelledField>
    )
  }
  if (schedule === 'custom') {
    return (
      <LabelledField label="Cron line">
        <Input name="cron" maxLength={100} value={cron} onValueChange={value => onChange({ ...draft, cron: value })} />
        <MwFieldDescription>
          Five fields: minute, hour, day of month, month, weekday. “0 9 * * 1-5” is 9 AM on weekdays.
        </MwFieldDescription>
      </LabelledField>
    )
  }
  return (
    <>
      <LabelledField label="Time">
        <Input type="time" name="time" value={time} onValueChange={value => onChange({ ...draft, time: value })} />
      </LabelledField>
      {schedule === 'week' && (
        <LabelledField label="Day">
          <OptionSelect
            label="Day"
            options={weekdayNames.map((name, index) => ({ value: String(index), label: name }))}
            value={String(weekday)}
            onChoose={value => onChange({ ...draft, weekday: Number(value) })}
          />
        </LabelledField>
      )}
    </>
  )
}
