import * as stylex from '@stylexjs/stylex'
import { useState } from 'react'
import { MwCenter, MwStack } from '#design/layout/stacks.tsx'
import { entrances } from '#design/motion/entrances.ts'
import { dimensionTokens } from '#design/tokens/tokens.stylex.ts'
import { Note, PageTitle } from '#design/type/text.tsx'
import type { Provider } from '#src/backend/session-sign-in.ts'
import { ServerTile } from '#src/places/servers/server-tile.tsx'
import type { InvitePreview } from '../joining/invite-preview.ts'
import { ResetForm } from './reset-form.tsx'
import { SignInForm } from './sign-in-form.tsx'

export type WelcomeFormProps = {
  /** The server that the person is on the way to. */
  readonly invite?: InvitePreview
  readonly email: string
  /** As typed, and the username that it becomes. */
  readonly name: string
  readonly username: string
  readonly password: string
  /** Makes an account instead of signing in with one. */
  readonly create?: boolean
  readonly busy: boolean
  readonly error: string
  readonly onEmailChange: (email: string) => void
  readonly onNameChange: (name: string) => void
  readonly onPasswordChange: (password: string) => void
  readonly onCreateChange: (create: boolean) => void
  readonly onSubmit: () => void
  /** Answers whether a code was sent. */
  readonly onSendCode?: () => Promise<boolean>
  readonly onReset?: (code: string, password: string) => void
  readonly onProvider?: (provider: Provider) => void
}

/** What somebody sees who has to sign in. */
export function WelcomeForm(props: WelcomeFormProps) {
  const { invite, create = false, onPasswordChange, onCreateChange, onReset } = props
  const [reset, setReset] = useState<{ readonly emailed: boolean }>()
  const showReset = (next: typeof reset) => {
    onCreateChange(false) // which takes an error of the other form back
    setReset(next)
  }
  return (
    <MwCenter as="main" grow padding={6} {...stylex.props(styles.screen)}>
      <MwStack gap={6} className={panel}>
        <MwStack gap={3} align="center" {...stylex.props(styles.header)}>
          {invite && <ServerTile server={invite} />}
          <PageTitle>{invite ? `Join ${invite.name}` : 'Welcome to harborloom'}</PageTitle>
          <Note>
            {invite
              ? `${invite.inviter} invited you. ${create ? 'Create an account' : 'Sign in'} to join.`
              : 'Chat, voice, and AI bots that build things with you.'}
          </Note>
        </MwStack>
        {reset && onReset ? (
          <ResetForm {...props} {...reset} onReset={onReset} onBack={() => showReset(undefined)} />
        ) : (
          <SignInForm
            {...props}
            onCode={emailed => {
              onPasswordChange('')
              showReset({ emailed })
            }}
          />
        )}
      </MwStack>
    </MwCenter>
  )
}

const styles = stylex.create({
  screen: { overflowY: 'auto' },
  panel: { maxWidth: dimensionTokens.widthContentNarrow, width: '100%' },
  header: { textAlign: 'center' },
})

const { className: panel } = stylex.props(styles.panel, entrances.rise)
