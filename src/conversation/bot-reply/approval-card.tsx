import { useState } from 'react'
import { Button } from '#design/button/button.tsx'
import { MwIcon } from '#design/icons/icon.tsx'
import { Spinner } from '#design/indicators/spinner.tsx'
import {
  MwMessageApproval,
  MwMessageApprovalCode,
  MwMessageApprovalNote,
  MwMessageApprovalTitle,
} from '#design/steps/approval.tsx'
import { MwMessageFoldLineStrong } from '#design/steps/fold-line.tsx'
import { MwMessageActionRow } from '#design/steps/line-parts.tsx'
import { MwMessageOutcome } from '#design/steps/outcome.tsx'
import { Caption, Text } from '#design/type/text.tsx'
import { useEndedHere } from '../asks/use-ended-here.ts'

type ApprovalCardProps = {
  /** Its name. */
  readonly bot: string
  /** In a few words. */
  readonly what: string
  /** Exactly what would run. */
  readonly command?: string
  readonly why?: string
  /** `pending` or `approved`; any other means declined. */
  readonly status: string
  /** Who decided. */
  readonly by?: string
  /** Whom it waits for, when that isn't this person. */
  readonly waiting?: string
  /** Somebody else's message started it. */
  readonly unasked?: boolean
  readonly onDecide?: (yes: boolean) => Promise<unknown>
  /** What the bot does in place of "wants to"; then the buttons are a choice. */
  readonly title?: string
  readonly yes?: string
  readonly no?: string
}

/** A bot asks before it does something, and later says what it was told. */
export function ApprovalCard(props: ApprovalCardProps) {
  const { bot, what, status, waiting, unasked, onDecide, title, yes = 'Approve', no = 'Deny' } = props
  const isNews = useEndedHere(status === 'pending')
  if (status !== 'pending') return <Decided {...props} yes={yes} no={no} isNews={isNews} />
  const asks = title ?? 'wants to'
  return (
    <MwMessageApproval aria-label={`${bot} ${asks}: ${what}`}>
      <MwMessageApprovalTitle icon={title ? 'monitor' : 'shieldWarning'}>{`${bot} ${asks}`}</MwMessageApprovalTitle>
      <Request {...props} />
      {unasked && (
        <MwMessageApprovalNote strong icon={<MwIcon name="warning" size="small" />}>
          You didn't ask for this. Someone else's message started it.
        </MwMessageApprovalNote>
      )}
      {waiting ? (
        <MwMessageApprovalNote icon={<Spinner size="small" />}>Waiting for {waiting}</MwMessageApprovalNote>
      ) : (
        <Choice what={what} yes={yes} no={no} onDecide={onDecide} />
      )}
    </MwMessageApproval>
  )
}

const Request = ({ what, command, why }: Pick<ApprovalCardProps, 'what' | 'command' | 'why'>) =>
  command ? (
    <>
      <MwMessageApprovalCode>{command}</MwMessageApprovalCode>
      {why && <Caption as="p">{why}</Caption>}
    </>
  ) : (
    <Text as="p" variant="caption">
      {what}
    </Text>
  )

type ChoiceProps = Required<Pick<ApprovalCardProps, 'what' | 'yes' | 'no'>> & Pick<ApprovalCardProps, 'onDecide'>

function Choice({ what, yes, no, onDecide }: ChoiceProps) {
  const [isDeciding, setDeciding] = useState(false)
  const decide = async (answer: boolean) => {
    setDeciding(true)
    try {
      await onDecide?.(answer)
    } finally {
      setDeciding(false)
    }
  }
  const button = { size: 'small', disabled: isDeciding || !onDecide } as const
  return (
    <MwMessageActionRow>
      <Button
        {...button}
        aria-label={`${yes}: ${what}`}
        data-agent-confirm={`Answers with ${yes}.`}
        onClick={() => decide(true)}
      >
        {yes}
      </Button>
      <Button
        {...button}
        variant="outline"
        aria-label={`${no}: ${what}`}
        data-agent-confirm={`Answers with ${no}.`}
        onClick={() => decide(false)}
      >
        {no}
      </Button>
    </MwMessageActionRow>
  )
}

type DecidedProps = ApprovalCardProps & Required<Pick<ApprovalCardProps, 'yes' | 'no'>> & { readonly isNews: boolean }

function Decided({ bot, status, by, title, yes, no, isNews, ...request }: DecidedProps) {
  const isApproved = status === 'approved'
  const who = by && <MwMessageFoldLineStrong>{by}</MwMessageFoldLineStrong>
  const choice = isApproved ? yes : no
  const verdict = isApproved ? 'approved' : 'denied'
  return (
    <MwMessageOutcome
      aria-live={isNews ? undefined : 'off'}
      outcome={isApproved ? 'approved' : 'declined'}
      detail={
        <>
          <span>{`${bot} ${title ?? 'wanted to'}`}</span>
          <Request {...request} />
        </>
      }
    >
      {who ? (
        <>
          {who} {title ? `chose ${choice}` : verdict}
        </>
      ) : title ? (
        `${choice} was chosen`
      ) : (
        verdict.charAt(0).toUpperCase() + verdict.slice(1)
      )}
    </MwMessageOutcome>
  )
}
