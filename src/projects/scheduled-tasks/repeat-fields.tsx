import { MwSelectContent, MwSelectItem, MwSelectTrigger, MwSelectValue, Select } from '#design/choices/select.tsx'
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
  const pick = (value: unknown) => {
    const picked = repeatKinds.find(({ id }) => id === value)
    if (picked) onChange(pickRepeatKind(draft, picked.id))
  }
  return (
    <>
      <Field>
        <MwFieldLabel>Repeats</MwFieldLabel>
        <Select value={kept ? null : schedule} onValueChange={pick}>
          <MwSelectTrigger aria-label="Repeats">
            <MwSelectValue placeholder="Kept as it is" />
          </MwSelectTrigger>
          <MwSelectContent>
            {repeatKinds.map(({ id, label }) => (
              <MwSelectItem key={id} value={id}>
                {label}
              </MwSelectItem>
            ))}
          </MwSelectContent>
        </Select>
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
          <Select value={String(weekday)} onValueChange={value => onChange({ ...draft, weekday: Number(value) })}>
            <MwSelectTrigger aria-label="Day" />
            <MwSelectContent>
              {weekdayNames.map((name, index) => (
                <MwSelectItem key={name} value={String(index)}>
                  {name}
                </MwSelectItem>
              ))}
            </MwSelectContent>
          </Select>
        </Field>
      )}
    </>
  )
}
