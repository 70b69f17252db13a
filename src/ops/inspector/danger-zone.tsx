import * as stylex from '@stylexjs/stylex'
import type { ReactNode } from 'react'
import { OutlineButton } from '#design/button/button.tsx'
import { HoldButton } from '#design/button/hold-button.tsx'
import { Field, MwFieldLabel } from '#design/fields/field.tsx'
import { Input } from '#design/fields/input.tsx'
import { MwStack } from '#design/layout/stacks.tsx'
import { colorTokens } from '#design/tokens/tokens.stylex.ts'
import { MwHeading } from '#design/type/heading.tsx'
import { MutedText } from '#design/type/text.tsx'

const SHORTEST_REASON = 3
const LONGEST_REASON = 1000

/** What shuts somebody out, or lets them in again. */
export const DangerZone = ({ children }: { readonly children: ReactNode }) => (
  <MwStack gap={3} align="start">
    <MwHeading level="h3" className={stylex.props(styles.heading).className}>
      Danger zone
    </MwHeading>
    {children}
  </MwStack>
)

type ReasonedHoldProps = {
  /** What follows from it. */
  readonly consequence: string
  readonly reason: string
  readonly onReasonChange: (reason: string) => void
  readonly reasonLabel: string
  readonly placeholder: string
  readonly confirm: string
  readonly onHold: () => void
  readonly children: string
}

/** Takes a written reason, and a button that is held. */
export const ReasonedHold = ({ consequence, reason, onReasonChange, ...props }: ReasonedHoldProps) => (
  <>
    <MutedText>{consequence}</MutedText>
    <Field className={stylex.props(styles.wide).className}>
      <MwFieldLabel>{props.reasonLabel}</MwFieldLabel>
      <Input placeholder={props.placeholder} maxLength={LONGEST_REASON} value={reason} onValueChange={onReasonChange} />
    </Field>
    <HoldButton
      variant="destructive"
      disabled={reason.trim().length < SHORTEST_REASON}
      data-agent-confirm={props.confirm}
      onHold={props.onHold}
    >
      {props.children}
    </HoldButton>
  </>
)

type ReversalProps = {
  /** Why it was done, such as "Banned reason: spam". */
  readonly why: string | undefined
  readonly confirm: string
  readonly onPress: () => Promise<unknown>
  readonly children: string
}

export const Reversal = ({ why, confirm, onPress, children }: ReversalProps) => (
  <>
    {why && <MutedText>{why}</MutedText>}
    <OutlineButton data-agent-confirm={confirm} onClick={onPress}>
      {children}
    </OutlineButton>
  </>
)

const styles = stylex.create({
  heading: { color: colorTokens.textDestructive },
  wide: { width: '100%' },
})
