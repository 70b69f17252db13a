import * as stylex from '@stylexjs/stylex'
import { useEffect, useState } from 'react'
import { Field, MwFieldDescription, MwFieldLabel } from '#design/fields/field.tsx'
import { InputGroup, MwInputGroupAddon, MwInputGroupButton, MwInputGroupInput } from '#design/fields/input-group.tsx'
import { MwIcon } from '#design/icons/icon.tsx'
import { Skeleton } from '#design/indicators/skeleton.tsx'
import { entrances } from '#design/motion/entrances.ts'

type InviteLinkRowProps = {
  readonly label: string
  readonly hint?: string
  /** Nothing while it is made. */
  readonly value?: string
  readonly onCopy: (value: string) => unknown
}

const SHOWN_MS = 1500

/** A link or a code to hand on. */
export function InviteLinkRow({ label, hint, value, onCopy }: InviteLinkRowProps) {
  /** How often it was copied; 0 again once that has been shown. */
  const [copies, setCopies] = useState(0)
  useEffect(() => {
    if (copies === 0) return undefined
    const timer = setTimeout(() => setCopies(0), SHOWN_MS)
    return () => clearTimeout(timer)
  }, [copies])
  const copy = async (text: string) => {
    await onCopy(text)
    setCopies(count => count + 1)
  }
  const isCopied = copies > 0
  return (
    <Field>
      <MwFieldLabel>{label}</MwFieldLabel>
      <InputGroup size="large">
        {value === undefined ? (
          <span role="status" aria-label="Making the link" {...stylex.props(styles.placeholder)}>
            <Skeleton length="long" />
          </span>
        ) : (
          <MwInputGroupInput variant="code" readOnly value={value} onFocus={event => event.currentTarget.select()} />
        )}
        <MwInputGroupAddon align="inline-end">
          <MwInputGroupButton
            variant="primary"
            data-copy=""
            disabled={value === undefined}
            focusableWhenDisabled
            onClick={() => value !== undefined && void copy(value)}
          >
            <span key={String(isCopied)} {...stylex.props(styles.word, entrances.scaleIn)}>
              <MwIcon name={isCopied ? 'check' : 'copy'} size="small" />
              {isCopied ? 'Copied' : 'Copy'}
            </span>
          </MwInputGroupButton>
        </MwInputGroupAddon>
      </InputGroup>
      {hint && <MwFieldDescription>{hint}</MwFieldDescription>}
    </Field>
  )
}

const styles = stylex.create({
  placeholder: { flexGrow: 1, paddingInline: '0.75rem' },
  word: { alignItems: 'center', display: 'inline-flex', gap: '0.25rem' },
})
