import * as stylex from '@stylexjs/stylex'
import { type ClipboardEvent, type SubmitEvent, useState } from 'react'
import { Button } from '#design/button/button.tsx'
import { Field, MwFieldLabel } from '#design/fields/field.tsx'
import { MwIcon } from '#design/icons/icon.tsx'
import { Spinner } from '#design/indicators/spinner.tsx'
import { MwCenter, MwStack } from '#design/layout/stacks.tsx'
import { afterSteps, entrances } from '#design/motion/entrances.ts'
import { colorTokens, dimensionTokens } from '#design/tokens/tokens.stylex.ts'
import { MwHeading } from '#design/type/heading.tsx'
import { Meta, MutedText } from '#design/type/text.tsx'
import { BotAvatar } from '#src/people/avatars/bot-avatar.tsx'
import { InviteCodeInput } from '../dialogs/servers/invite-code-input.tsx'
import { badInviteCodeText, parseInviteCode } from '../dialogs/servers/invite-codes.ts'

type FirstRunWelcomeProps = {
  /** The person's. */
  readonly name: string
  readonly busy?: 'start' | 'join'
  readonly error?: string
  readonly onStart: () => void
  readonly onJoin: (code: string) => void
}

const INPUT_ID = 'first-run-invite'
const NOTE_ID = 'first-run-note'

/** Leads somebody without a server to their first one. */
export function FirstRunWelcome({ name, busy, error, onStart, onJoin }: FirstRunWelcomeProps) {
  const isStarting = busy === 'start'
  return (
    <MwCenter grow padding={6} {...stylex.props(styles.scroller)}>
      <MwStack gap={8} {...stylex.props(styles.column)}>
        <MwStack gap={3} align="center" className={comesIn(0)}>
          <BotAvatar seed="welcome" size="large" live={isStarting} />
          <MwHeading level="h1">{name ? `Welcome, ${name}` : 'Welcome to harborloom'}</MwHeading>
          <MutedText className={centered}>harborloom happens in a server, where your friends and bots meet.</MutedText>
        </MwStack>
        <MwStack gap={2} className={comesIn(2)}>
          <Button size="large" autoFocus disabled={busy !== undefined} onClick={onStart}>
            {isStarting ? <Spinner /> : <MwIcon name="idea" />}
            {isStarting ? 'Setting up your server' : 'Start my server'}
          </Button>
          <Meta className={centered}>{name && `It's called ${name}'s server. `}You can rename it later.</Meta>
        </MwStack>
        <InviteForm busy={busy} error={error} onJoin={onJoin} />
      </MwStack>
    </MwCenter>
  )
}

function InviteForm({ busy, error: latest, onJoin }: Pick<FirstRunWelcomeProps, 'busy' | 'error' | 'onJoin'>) {
  const [text, setText] = useState('')
  /** What was wrong with another text says nothing about this one. */
  const [isOld, setOld] = useState(false)
  if (isOld && latest === undefined) setOld(false)
  const error = isOld ? undefined : latest
  const join = (from: string) => {
    const code = parseInviteCode(from)
    if (code !== null && busy === undefined) onJoin(code)
  }
  const submit = (event: SubmitEvent) => {
    event.preventDefault()
    join(text)
  }
  const isUnreadable = text.trim() !== '' && parseInviteCode(text) === null
  const hint = isUnreadable
    ? badInviteCodeText
    : busy === 'join'
      ? 'Joining…'
      : 'A link or a code both work. It joins as soon as you paste.'
  return (
    <MwStack as="form" onSubmit={submit} className={comesIn(4)}>
      <Field>
        <MwFieldLabel htmlFor={INPUT_ID}>
          <MwIcon name="link" size="inline" /> Got an invite? Paste it here
        </MwFieldLabel>
        <InviteCodeInput
          id={INPUT_ID}
          value={text}
          onValueChange={value => {
            setText(value)
            setOld(latest !== undefined)
          }}
          onPaste={(event: ClipboardEvent) => join(event.clipboardData.getData('text'))}
          invalid={error !== undefined}
          disabled={busy === 'join'}
          busy={busy === 'join'}
          aria-describedby={NOTE_ID}
        />
      </Field>
      <Meta
        id={NOTE_ID}
        role={error === undefined ? 'status' : 'alert'}
        className={error !== undefined || isUnreadable ? failed : undefined}
      >
        {error ?? hint}
      </Meta>
    </MwStack>
  )
}

const styles = stylex.create({
  scroller: { overflowY: 'auto' },
  column: { maxWidth: dimensionTokens.widthDialog, width: '100%' },
  centered: { textAlign: 'center' },
  failed: { color: colorTokens.textDestructive },
})
const comesIn = (step: number) => stylex.props(entrances.rise, afterSteps(step)).className
const { className: centered } = stylex.props(styles.centered)
const { className: failed } = stylex.props(styles.failed)
