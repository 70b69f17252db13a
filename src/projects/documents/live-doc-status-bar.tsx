import * as stylex from '@stylexjs/stylex'
import { MwIcon } from '#design/icons/icon.tsx'
import { Badge } from '#design/indicators/badge.tsx'
import { MwRow } from '#design/layout/stacks.tsx'
import { cornerTokens, spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { Caption } from '#design/type/text.tsx'
import type { Collaborator, LiveDocSnapshot } from './live-doc-connection.ts'

const STATUS = {
  synced: { variant: 'success', word: 'Live' },
  connecting: { variant: 'secondary', word: 'Connecting…' },
  offline: { variant: 'warning', word: 'Offline' },
} as const

type LiveDocStatusBarProps = Pick<LiveDocSnapshot, 'status' | 'collaborators'> & {
  readonly editable: boolean
  readonly saveNote?: string
}

/** Whether others see at once what is written, and who they are. */
export function LiveDocStatusBar({ status, editable, collaborators, saveNote }: LiveDocStatusBarProps) {
  const { variant, word } = STATUS[status]
  return (
    <MwRow justify="between" gap={2}>
      <MwRow role="group" aria-label="Active collaborators" gap={1}>
        <Badge variant={variant}>{word}</Badge>
        {!editable && (
          <Badge variant="outline">
            <MwIcon name="lock" size="small" />
            Read-only
          </Badge>
        )}
        {collaborators.map(collaborator => (
          <CollaboratorBadge key={collaborator.clientId} {...collaborator} />
        ))}
      </MwRow>
      {saveNote && <Caption role="status">{saveNote}</Caption>}
    </MwRow>
  )
}

function CollaboratorBadge({ name, kind, color, isSelf }: Collaborator) {
  const isPerson = kind === 'person'
  return (
    <Badge variant={isPerson ? 'secondary' : 'primary'} data-collaborator-pill={name} data-collaborator-kind={kind}>
      {isPerson ? (
        <span aria-hidden="true" {...stylex.props(styles.dot, styles.tint(color))} />
      ) : (
        <MwIcon name="bot" size="small" />
      )}
      {isSelf ? `${name} (you)` : name}
    </Badge>
  )
}

const styles = stylex.create({
  dot: {
    borderRadius: cornerTokens.cornerFull,
    flexShrink: 0,
    height: spaceTokens.size2,
    width: spaceTokens.size2,
  },
  tint: (color: string) => ({ backgroundColor: color }),
})
