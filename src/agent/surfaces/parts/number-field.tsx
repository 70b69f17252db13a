import { useState } from 'react'
import { Field, MwFieldDescription, MwFieldError, MwFieldLabel } from '#design/fields/field.tsx'
import { Input } from '#design/fields/input.tsx'
import { textOf } from '../bindings.ts'
import { type NumberLimits, parseNumberText, rangeText } from './number-text.ts'

type Props = NumberLimits & {
  readonly label: string | undefined
  /** Where the value lies in the data of the surface. */
  readonly path: string | undefined
  readonly value: unknown
  readonly placeholder: string | undefined
  readonly description: string | undefined
  readonly onChange: ((value: number | null) => void) | undefined
}

/** A number as it was typed, "1.50" too. Only valid ones are handed on. */
export function NumberField({ label, path, value, placeholder, description, onChange, ...limits }: Props) {
  const [typed, setTyped] = useState<{ readonly text: string; readonly value: unknown }>()
  const isTyped = typed !== undefined && (typed.value ?? null) === (value ?? null)
  const text = isTyped ? typed.text : (textOf(value) ?? '')
  const error = !isTyped && isNoNumber(value) ? 'Enter a valid number.' : errorOf(text, limits)
  const about = [description, rangeText(limits)].filter(Boolean).join(' ')

  const change = (next: string) => {
    const parsed = parseNumberText(next, limits)
    const isHandedOn = onChange !== undefined && 'value' in parsed
    setTyped({ text: next, value: isHandedOn ? parsed.value : value })
    if (isHandedOn) onChange(parsed.value)
  }
  return (
    <Field invalid={error !== undefined}>
      <MwFieldLabel>{label}</MwFieldLabel>
      <Input
        inputMode="decimal"
        value={text}
        onValueChange={change}
        placeholder={placeholder}
        aria-required={limits.required}
        data-catalog-number={path}
      />
      {about && <MwFieldDescription>{about}</MwFieldDescription>}
      <MwFieldError match={error !== undefined}>{error}</MwFieldError>
    </Field>
  )
}

const isNoNumber = (value: unknown) => value !== null && value !== undefined && !Number.isFinite(value)

function errorOf(text: string, limits: NumberLimits): string | undefined {
  const parsed = parseNumberText(text, limits)
  return 'error' in parsed ? parsed.error : undefined
}
