import * as stylex from '@stylexjs/stylex'
import type { ComponentProps, ReactNode } from 'react'
import { Avatar, MwAvatarFallback } from '#design/avatar/avatar.tsx'
import { MwButtonSpinner } from '#design/button/button-spinner.tsx'
import { Button } from '#design/button/button.tsx'
import { Card } from '#design/card/card.tsx'
import { MwIcon } from '#design/icons/icon.tsx'
import { MwCenter, MwRow, MwStack } from '#design/layout/stacks.tsx'
import { entrances } from '#design/motion/entrances.ts'
import { MutedText, PageTitle } from '#design/type/text.tsx'

/** Holds a screen outside of the workspace: it fills the window, and scrolls when it has to. */
export const JoinScreenFrame = ({ children }: { readonly children: ReactNode }) => (
  <MwCenter as="main" grow padding={6} {...stylex.props(styles.screen)}>
    {children}
  </MwCenter>
)

/** What one is offered, with the buttons that take it or leave it. */
export const JoinCard = ({ children }: { readonly children: ReactNode }) => (
  <Card className={card}>
    <MwStack gap={6} align="center" padding={6}>
      {children}
    </MwStack>
  </Card>
)

/** What belongs together in the card. */
export const JoinCardTexts = ({ children, ...rest }: ComponentProps<'div'>) => (
  <MwStack {...rest} gap={3} align="center">
    {children}
  </MwStack>
)

type BrokenLinkProps = { readonly title: string; readonly children: string }

/** Stands in the card when its link leads nowhere. */
export const BrokenLink = ({ title, children }: BrokenLinkProps) => (
  <JoinCardTexts>
    <Avatar size="large">
      <MwAvatarFallback>
        <MwIcon name="link" size="large" />
      </MwAvatarFallback>
    </Avatar>
    <PageTitle>{title}</PageTitle>
    <MutedText>{children}</MutedText>
  </JoinCardTexts>
)

type JoinButtonProps = {
  readonly label: string
  /** While it runs. */
  readonly busyLabel: string
  readonly busy: boolean
  readonly disabled?: boolean
  /** What an agent must ask the person first. */
  readonly confirm: string
  readonly onClick: () => void
}

/** Takes what the card offers. */
export const JoinButton = ({ label, busyLabel, busy, disabled, confirm, onClick }: JoinButtonProps) => (
  // oxlint-disable-next-line jsx-a11y/no-autofocus -- the screen asks nothing else
  <Button autoFocus disabled={busy || disabled} aria-busy={busy} data-agent-confirm={confirm} onClick={onClick}>
    <MwButtonSpinner />
    {busy ? busyLabel : label}
  </Button>
)

type DismissButtonProps = {
  /** There was nothing to take. */
  readonly isOnly?: boolean
  readonly disabled?: boolean
  readonly onClick: () => void
}

export const DismissButton = ({ isOnly = false, disabled, onClick }: DismissButtonProps) => (
  // oxlint-disable-next-line jsx-a11y/no-autofocus -- the only thing to do
  <Button autoFocus={isOnly} variant={isOnly ? 'outline' : 'ghost'} disabled={disabled} onClick={onClick}>
    {isOnly ? 'Go home' : 'Not now'}
  </Button>
)

export const JoinButtons = ({ children }: { readonly children: ReactNode }) => (
  <MwRow justify="center">{children}</MwRow>
)

const styles = stylex.create({
  screen: { overflowY: 'auto' },
  card: { marginInline: 'auto', maxWidth: '26rem', textAlign: 'center', width: '100%' },
})
const { className: card } = stylex.props(styles.card, entrances.rise)
