import * as stylex from '@stylexjs/stylex'
import { useCallback, useEffect, useRef, useState } from 'react'
import { dispatchInputEvents } from '#kit/core/input/form-events.ts'
import {
  NumberInputControl,
  NumberInputDecrement,
  NumberInputGroup,
  NumberInputIncrement,
  NumberInputRoot,
  NumberInputScrubArea,
} from '#kit/text-entry/number-input/number-input-parts.tsx'
import { MwIcon } from '../icons/icon.tsx'
import { typography } from '../type/typography.ts'
import { Field, MwFieldDescription, MwFieldError, MwFieldLabel } from './field.tsx'
import { InputGroup, MwInputGroupButton } from './input-group.tsx'
import { readMoney } from './money-text.ts'

type AmountFieldProps = {
  readonly label: string
  /** The label is only for who doesn't see the field. */
  readonly bare?: boolean
  readonly hint?: string
  readonly placeholder?: string
  /** In dollars; null shows the placeholder, and is asked about. */
  readonly value: number | null
  readonly onValueChange: (dollars: number) => void
  /** Told what is typed, also what isn't taken. */
  readonly onTextChange?: (text: string) => void
  readonly min: number
  readonly max: number
  /** Of whole dollars. Without one cents may be written too. */
  readonly step?: number
}

/**
 * A field for dollars. Dragging on its label changes them. It takes a point or a comma before the cents; where that
 * leaves two amounts, or one out of range, its form isn't sent, and the field asks.
 */
export function AmountField({
  label,
  bare = false,
  hint,
  placeholder,
  value,
  onValueChange,
  onTextChange,
  ...range
}: AmountFieldProps) {
  const { min, max, step } = range
  const control = useRef<HTMLInputElement>(null)
  /** What was typed and is no amount yet. Nothing counts as the minimum, which shows once the field is left. */
  const [open, setOpen] = useState<string>()
  const read = useCallback((text: string) => readMoney(text, { min, max, step }), [min, max, step])
  const parse = useCallback(
    (text: string) => {
      const answer = read(text)
      return 'amount' in answer ? answer.amount : null
    },
    [read],
  )
  const text = open ?? (value === null ? '' : undefined)
  const answer = text?.trim() || (text === '' && placeholder) ? read(text) : undefined
  const question = answer && 'question' in answer ? answer.question : ''
  useEffect(() => {
    control.current?.setCustomValidity(question)
    // Learned with the next letter, it would be drawn over that letter.
    if (control.current) dispatchInputEvents(control.current, ['change'])
  }, [question])

  const name = bare ? label.toLowerCase() : label
  return (
    <Field>
      <NumberInputRoot
        min={min}
        max={max}
        step={step ?? 1}
        format={DOLLARS}
        locale="en-US"
        parse={parse}
        value={open === undefined ? value : null}
        onValueChange={next => {
          const typed = control.current?.value.trim() ?? ''
          setOpen(next === null ? typed : undefined)
          if (next !== null || (!typed && !placeholder)) onValueChange(next ?? min)
        }}
        onBlur={() => {
          const left = control.current?.value.trim()
          setOpen(typed => (left && parse(left) === null ? left : typed || (placeholder && typed)))
        }}
        {...stylex.props(styles.root)}
      >
        {!bare && (
          <NumberInputScrubArea pixelsPerStep={4} {...stylex.props(styles.scrub)}>
            <MwFieldLabel>{label}</MwFieldLabel>
          </NumberInputScrubArea>
        )}
        <NumberInputGroup render={<InputGroup />}>
          <NumberInputDecrement render={<MwInputGroupButton />} aria-label={`Decrease ${name}`}>
            <MwIcon name="minus" />
          </NumberInputDecrement>
          <NumberInputControl
            ref={control}
            aria-label={bare ? label : undefined}
            placeholder={placeholder}
            inputMode="decimal"
            onChange={onTextChange && (event => onTextChange(event.currentTarget.value))}
            className={input}
          />
          <NumberInputIncrement render={<MwInputGroupButton />} aria-label={`Increase ${name}`}>
            <MwIcon name="plus" />
          </NumberInputIncrement>
        </NumberInputGroup>
      </NumberInputRoot>
      {hint && <MwFieldDescription>{hint}</MwFieldDescription>}
      <MwFieldError />
    </Field>
  )
}

const DOLLARS = {
  style: 'currency',
  currency: 'USD',
  trailingZeroDisplay: 'stripIfInteger',
  // A sign between the thousands could be read as one before the cents.
  useGrouping: false,
} as const

const styles = stylex.create({
  root: { display: 'grid', gap: 'inherit', minWidth: 0 },
  scrub: { cursor: 'ew-resize', justifySelf: 'start' },
  input: {
    backgroundColor: 'transparent',
    borderStyle: 'none',
    color: 'inherit',
    flexGrow: 1,
    fontVariantNumeric: 'tabular-nums',
    minWidth: 0,
    outline: 'none',
    textAlign: 'center',
  },
})

const { className: input } = stylex.props(typography.input, styles.input)
