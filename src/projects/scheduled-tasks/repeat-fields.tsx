import { OptionSelect } from '#design/choices/option-select.tsx'
import { Field, MwFieldDescription, MwFieldLabel } from '#design/fields/field.tsx'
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
      <Field>
        <MwFieldLabel>Repeats</MwFieldLabel>
        <OptionSelect
          label="Repeats"
          placeholder="Kept as it is"
          options={repeatKinds.map(({ id, label }) => ({ value: id, label }))}
          value={kept ? null : schedule}
          onChoose={picked => onChange(pickRepeatKind(draft, picked))}
        />
      </Field>
      {!kept && <TimeFields draft={draft} onChange={onChange} />}
      <FormHint>Times are in {timeZone}.</FormHint>
    </>
  )
}

function TimeFields({ draft, onChange }: RepeatFieldsProps) {
  const { schedule, minute, time, weekday, cron } = draft
  if (schedule === 'hour') {
    return (
      <Field>
        <MwFieldLabel>Minute past the hour</MwFieldLabel>
        <Input
          type="number"
          name="minute"
          min={0}
          max={59}
          value={minute}
          onValueChange={value => onChange({ ...draft, minute: value })}
        />
      </Field>
    )
  }
  if (schedule === 'custom') {
    return (
      <Field>
        <MwFieldLabel>Cron line</MwFieldLabel>
        <Input name="cron" maxLength={100} value={cron} onValueChange={value => onChange({ ...draft, cron: value })} />
        <MwFieldDescription>
          Five fields: minute, hour, day of month, month, weekday. “0 9 * * 1-5” is 9 AM on weekdays.
        </MwFieldDescription>
      </Field>
    )
  }
  return (
    <>
      <Field>
        <MwFieldLabel>Time</MwFieldLabel>
        <Input type="time" name="time" value={time} onValueChange={value => onChange({ ...draft, time: value })} />
      </Field>
      {schedule === 'week' && (
        <Field>
          <MwFieldLabel>Day</MwFieldLabel>
          <OptionSelect
            label="Day"
            options={weekdayNames.map((name, index) => ({ value: String(index), label: name }))}
            value={String(weekday)}
            onChoose={value => onChange({ ...draft, weekday: Number(value) })}
          />
        </Field>
      )}
    </>
  )
}
