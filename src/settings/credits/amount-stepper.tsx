import * as stylex from '@stylexjs/stylex'
import { type ReactNode, useState } from 'react'
import { Field, MwFieldDescription, MwFieldLabel } from '#design/fields/field.tsx'
import { InputGroup, MwInputGroupButton } from '#design/fields/input-group.tsx'
import { MwIcon } from '#design/icons/icon.tsx'
import { typography } from '#design/type/typography.ts'
import {
  NumberInputControl,
  NumberInputDecrement,
  NumberInputGroup,
  NumberInputIncrement,
  NumberInputRoot,
  NumberInputScrubArea,
} from '#kit/text-entry/number-input/number-input-parts.tsx'
import { CREDIT_STEP, MAX_CREDITS } from './credit-amount.ts'

type AmountProps = {
  /** In whole dollars. */
  readonly value: number
  readonly onValueChange: (dollars: number) => void
}

/** How many credits to buy or to move. */
export const AmountStepper = (props: AmountProps) => (
  <AmountRoot {...props} min={CREDIT_STEP} max={MAX_CREDITS} step={CREDIT_STEP}>
    <Controls name="amount" aria-label="Amount" />
  </AmountRoot>
)

type AmountFieldProps = AmountProps & {
  readonly label: string
  readonly hint?: string
  readonly min: number
  readonly max?: number
  readonly step?: number
}

/** A field for dollars. Dragging on its label changes them. */
export const AmountField = ({ label, hint, max = MAX_CREDITS, step = 1, ...amount }: AmountFieldProps) => (
  <Field>
    <AmountRoot {...amount} max={max} step={step}>
      <NumberInputScrubArea pixelsPerStep={4} className={scrub}>
        <MwFieldLabel>{label}</MwFieldLabel>
      </NumberInputScrubArea>
      <Controls name={label} />
    </AmountRoot>
    {hint && <MwFieldDescription>{hint}</MwFieldDescription>}
  </Field>
)

type AmountRootProps = AmountProps & {
  readonly min: number
  readonly max: number
  readonly step: number
  readonly children: ReactNode
}

function AmountRoot({ value, onValueChange, min, children, ...range }: AmountRootProps) {
  /** It counts as the minimum, which shows once the field is left: until then it would be in the way. */
  const [isCleared, setCleared] = useState(false)
  return (
    <NumberInputRoot
      {...range}
      min={min}
      format={DOLLARS}
      locale="en-US"
      value={isCleared ? null : value}
      onValueChange={next => {
        setCleared(next === null)
        onValueChange(next ?? min)
      }}
      onBlur={() => setCleared(false)}
      className={root}
    >
      {children}
    </NumberInputRoot>
  )
}

const DOLLARS = { style: 'currency', currency: 'USD', maximumFractionDigits: 0 } as const

type ControlsProps = { readonly name: string; readonly 'aria-label'?: string }

const Controls = ({ name, ...control }: ControlsProps) => (
  <NumberInputGroup render={<InputGroup />}>
    <NumberInputDecrement render={<MwInputGroupButton />} aria-label={`Decrease ${name}`}>
      <MwIcon name="minus" />
    </NumberInputDecrement>
    <NumberInputControl {...control} className={input} />
    <NumberInputIncrement render={<MwInputGroupButton />} aria-label={`Increase ${name}`}>
      <MwIcon name="plus" />
    </NumberInputIncrement>
  </NumberInputGroup>
)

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

const { className: root } = stylex.props(styles.root)
const { className: scrub } = stylex.props(styles.scrub)
const { className: input } = stylex.props(typography.input, styles.input)
