import * as stylex from '@stylexjs/stylex'
import type { ReactNode } from 'react'
import { MwButtonSpinner, restingIcon } from '#design/button/button-spinner.tsx'
import { QuietButton, SmallButton } from '#design/button/button.tsx'
import { type IconName, MwIcon } from '#design/icons/icon.tsx'
import { MwRow, MwStack } from '#design/layout/stacks.tsx'
import { focusStyles } from '#design/styles/focus-styles.ts'
import { colorTokens, cornerTokens, spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { Text } from '#design/type/text.tsx'
import { webLink } from '#src/lib/outside-link.ts'
import { formatUntil } from '#src/lib/time/format-time.ts'
import { BotAvatar } from '#src/people/avatars/bot-avatar.tsx'
import { FacePicker } from '#src/people/cards/face-picker.tsx'
import { LabelledSection, MemberCard } from '#src/people/cards/member-card.tsx'
import { BotFiles, type BotFilesProps } from './bot-files.tsx'
import { BotMemoryNotes, type BotMemoryProps } from './bot-memory-notes.tsx'
import { BotRemixButton } from './bot-remix-button.tsx'
import { BotRoutines, type BotRoutinesProps } from './bot-routines.tsx'
import { DismissBot } from './dismiss-bot.tsx'

export type BotProfileCardProps = BotRoutinesProps & {
  readonly id: string
  readonly name: string
  /** Its job. */
  readonly prompt: string
  readonly personality?: string
  /** Who made it. */
  readonly by: string
  /** Pages that it has published. */
  readonly previews: readonly { readonly url: string; readonly title?: string }[]
  readonly mode?: string
  /** When it leaves, in milliseconds. */
  readonly expiresAt?: number
  readonly face?: string
  readonly onFace?: (face: string) => Promise<void>
  readonly modelSettings?: ReactNode
  readonly connectors?: ReactNode
  /** Nothing while they are read. */
  readonly memory?: BotMemoryProps['notes']
  readonly onForget?: BotMemoryProps['onForget']
  readonly files?: BotFilesProps['files']
  readonly onShowFiles?: BotFilesProps['onOpen']
  readonly onDownload?: BotFilesProps['onDownload']
  readonly onDownloadAll?: () => Promise<void>
  readonly onRemix?: (request: string) => Promise<NonNullable<unknown>>
  readonly onMessage?: () => Promise<void>
  readonly onEdit?: () => Promise<void>
  readonly onShare?: () => Promise<void>
  readonly onOpenComputer?: () => void
  readonly onDismiss?: () => Promise<void>
  /** Dismissed here, it leaves other channels too. */
  readonly leavesAll?: boolean
  readonly following: boolean
  readonly onFollow?: () => void
}

/** Who a bot is, and all that can be done with it. What can't be done isn't shown. */
export function BotProfileCard(props: BotProfileCardProps) {
  const { id, name, by, mode, expiresAt, onDownloadAll, onDismiss, following, onFollow, onRemix } = props
  const line = [
    `Made by ${by}`,
    mode && (mode === 'fast' ? 'Fast mode' : 'Expert mode'),
    expiresAt !== undefined && `Leaves ${formatUntil(expiresAt)}`,
  ]
  return (
    <MemberCard
      member={{ name, bot: true, seed: id }}
      lines={[line.filter(Boolean).join(' · ')]}
      avatar={props.onFace && <FaceButton seed={id} face={props.face} onFace={props.onFace} />}
      about={<About {...props} />}
    >
      <div {...stylex.props(styles.actions)}>
        <Action icon="message" onClick={props.onMessage}>
          Message
        </Action>
        <Action icon="edit" onClick={props.onEdit}>
          Edit
        </Action>
        <Action icon="link" onClick={props.onShare}>
          Copy share link
        </Action>
        {onRemix && <BotRemixButton id={id} name={name} onRemix={onRemix} className={action} />}
        <Action icon="monitor" onClick={props.onOpenComputer}>
          Computer
        </Action>
        <Action icon={following ? 'eyeOff' : 'eye'} onClick={onFollow}>
          {following ? 'Stop following' : 'Follow'}
        </Action>
      </div>
      {(onDownloadAll || onDismiss) && (
        <MwRow justify="between" {...stylex.props(styles.bottom)}>
          <span>
            {onDownloadAll && (
              <QuietButton onClick={onDownloadAll}>
                <PendingIcon name="download" />
                Download source
              </QuietButton>
            )}
          </span>
          {onDismiss && <DismissBot name={name} leavesAll={props.leavesAll} onDismiss={onDismiss} />}
        </MwRow>
      )}
    </MemberCard>
  )
}

function About(props: BotProfileCardProps) {
  const { prompt, personality, previews, memory, onForget, onShowFiles } = props
  const hasMemory = memory !== undefined || onForget !== undefined
  return (
    <>
      <LabelledSection label="Job">
        <Text as="p">{prompt}</Text>
      </LabelledSection>
      {personality && (
        <LabelledSection label="Tone">
          <Text as="p">{personality}</Text>
        </LabelledSection>
      )}
      <BotRoutines {...props} />
      {props.modelSettings}
      {props.connectors}
      {previews.map(({ url, title }) => (
        <a
          key={url}
          href={webLink(url)}
          target="_blank"
          rel="noreferrer"
          {...stylex.props(focusStyles.ring, styles.link)}
        >
          <MwIcon name="external" size="small" />
          {title || url}
        </a>
      ))}
      {(hasMemory || onShowFiles) && (
        <MwStack gap={1}>
          {hasMemory && <BotMemoryNotes notes={memory} onForget={onForget} />}
          {onShowFiles && <BotFiles files={props.files} onOpen={onShowFiles} onDownload={props.onDownload} />}
        </MwStack>
      )}
    </>
  )
}

type ActionProps = {
  readonly icon: IconName
  /** Without it there is no button. */
  readonly onClick: (() => unknown) | undefined
  readonly children: string
}

const Action = ({ icon, onClick, children }: ActionProps) =>
  onClick && (
    <SmallButton className={action} onClick={() => onClick()}>
      <PendingIcon name={icon} />
      {children}
    </SmallButton>
  )

/** A spinner takes its place while the button's work goes on. */
const PendingIcon = ({ name }: { readonly name: IconName }) => (
  <>
    <MwButtonSpinner />
    <MwIcon name={name} size="small" className={restingIcon} />
  </>
)

type FaceButtonProps = {
  readonly seed: string
  readonly face: string | undefined
  readonly onFace: (face: string) => Promise<void>
}

const FaceButton = ({ seed, face, onFace }: FaceButtonProps) => (
  <FacePicker value={face} onPick={picked => void onFace(picked)}>
    <button type="button" aria-label="Change its face" {...stylex.props(focusStyles.ring, styles.face)}>
      <BotAvatar seed={seed} size="large" live />
      <MwIcon name="edit" size="small" {...stylex.props(styles.badge)} />
    </button>
  </FacePicker>
)

const styles = stylex.create({
  actions: { display: 'flex', flexWrap: 'wrap', gap: spaceTokens.size2, gridColumn: '1 / -1' },
  action: { flexBasis: '40%', flexGrow: 1 },
  bottom: {
    borderBlockStartColor: colorTokens.borderDefault,
    borderBlockStartStyle: 'solid',
    borderBlockStartWidth: '1px',
    gridColumn: '1 / -1',
    gridRow: 2,
    paddingBlockStart: spaceTokens.size2,
  },
  link: {
    alignItems: 'center',
    borderRadius: cornerTokens.cornerSmall,
    color: colorTokens.textAccent,
    display: 'flex',
    gap: spaceTokens.size1,
    overflowWrap: 'anywhere',
    textDecoration: { default: 'none', ':hover': 'underline' },
  },
  face: {
    backgroundColor: 'transparent',
    borderRadius: cornerTokens.cornerFull,
    borderStyle: 'none',
    cursor: 'pointer',
    display: 'flex',
    padding: 0,
    position: 'relative',
  },
  badge: {
    backgroundColor: colorTokens.backgroundRaised,
    borderRadius: cornerTokens.cornerFull,
    bottom: '2px',
    boxSizing: 'content-box',
    color: colorTokens.textDefault,
    padding: '2px',
    position: 'absolute',
    right: '2px',
  },
})
const { className: action } = stylex.props(styles.action)
