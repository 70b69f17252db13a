import type { ReactNode } from 'react'
import { Button } from '#design/button/button.tsx'
import { MwIcon } from '#design/icons/icon.tsx'
import { LabelledSection, MemberCard } from '#src/people/cards/member-card.tsx'
import { emptyScreen } from '../routes/empty-screen.tsx'

// Parts of the bots' screens that a bot's card is made of.

/** Something that the bot does every day. */
export type Routine = {
  readonly id: string
  readonly text: string
  readonly paused: boolean
  readonly time: string
  readonly timeZone: string
  /** In milliseconds. */
  readonly nextAt?: number
}
export type MemoryNote = { readonly id: string; readonly text: string; readonly at: number }
export type BotFile = { readonly path: string; readonly size: number }

export type BotProfileCardProps = {
  readonly id: string
  readonly name: string
  readonly prompt: string
  readonly personality?: string
  /** Who made it. */
  readonly by: string
  readonly previews: readonly { readonly url: string; readonly title?: string }[]
  readonly mode?: string
  readonly expiresAt?: number
  readonly face?: string
  readonly onFace?: (face: string) => Promise<void>
  readonly modelSettings?: ReactNode
  readonly connectors?: ReactNode
  readonly routines: readonly Routine[]
  readonly onRoutinePause: (id: string, paused: boolean) => Promise<void>
  readonly onRoutineDelete: (id: string) => Promise<void>
  /** Nothing while it is read. */
  readonly memory: readonly MemoryNote[] | undefined
  /** Without an id, all of it. */
  readonly onForget?: (id?: string) => Promise<void>
  readonly files?: readonly BotFile[]
  readonly onShowFiles?: () => Promise<void>
  readonly onDownload?: (path: string) => Promise<void>
  readonly onDownloadAll?: () => Promise<void>
  readonly onRemix?: (request: string) => Promise<void>
  readonly onMessage: () => Promise<void>
  readonly onEdit?: () => Promise<void>
  readonly onShare?: () => Promise<void>
  readonly onOpenComputer?: () => void
  readonly onDismiss?: () => Promise<void>
  readonly following: boolean
  readonly onFollow?: () => void
}

/** What matters most of a bot, until its whole card stands. */
export const BotProfileCard = (props: BotProfileCardProps) => (
  <MemberCard
    member={{ name: props.name, bot: true, seed: props.id }}
    lines={[`Made by ${props.by}`]}
    about={
      <>
        <LabelledSection label="Job">{props.prompt}</LabelledSection>
        {props.modelSettings}
        {props.connectors}
      </>
    }
  >
    <Button size="small" onClick={props.onMessage}>
      <MwIcon name="message" />
      Message
    </Button>
  </MemberCard>
)

export const ShareBotDialog = emptyScreen<{
  readonly name: string
  /** Empty while it is made. */
  readonly link: string
  readonly onCopy: (link: string) => Promise<void>
  readonly onInvite: (emails: readonly string[]) => Promise<{ readonly sent: number; readonly skipped: number }>
  readonly onClose: () => void
}>()
