import * as stylex from '@stylexjs/stylex'
import { useState } from 'react'
import { Button, type ButtonProps } from '#design/button/button.tsx'
import { MwRow, MwStack } from '#design/layout/stacks.tsx'
import { colorTokens, spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { Meta, MutedText, Text } from '#design/type/text.tsx'
import { ConfirmDialog } from '#src/forms/confirm-dialog.tsx'
import { SettingsGroup } from '#src/forms/setting-rows/settings-group.tsx'
import { formatShortDateTime } from '#src/lib/time/format-time.ts'
import type { ServerRelation } from '#src/places/directory/use-server-view.ts'

type Named = { readonly id: string; readonly name: string }

/** What somebody told the moderators. Times are milliseconds. */
export type ReportRow = {
  readonly id: string
  readonly at: number
  readonly reason: string
  readonly note?: string
  readonly reporter: Named
  readonly target: Named
  readonly messageId?: string
  /** The message as it was. */
  readonly snapshot?: { readonly text: string; readonly files: readonly string[] }
}

export type ReportAction = 'deleted' | 'timed_out' | 'kicked' | 'banned' | 'dismissed'

type ReportsSettingProps = {
  /** Nothing while they are read. */
  readonly rows?: readonly ReportRow[]
  readonly can: (right: ServerRelation) => boolean
  readonly onStep: (row: ReportRow, action: ReportAction) => unknown
}

const asking = {
  kicked: {
    verb: 'Remove',
    description: 'They leave this server. The bots they made leave too, with their sandboxes and files.',
  },
  banned: {
    verb: 'Ban',
    description:
      "They leave this server and can't come back with an invite until someone unbans them. The bots they made leave too, with their sandboxes and files.",
  },
} as const

export function ReportsSetting({ rows, can, onStep }: ReportsSettingProps) {
  const [asked, setAsked] = useState<{ readonly row: ReportRow; readonly action: keyof typeof asking }>()
  const question = asked && asking[asked.action]
  const step = (row: ReportRow, action: ReportAction) =>
    action === 'kicked' || action === 'banned' ? setAsked({ row, action }) : onStep(row, action)
  return (
    <>
      <SettingsGroup
        id="server-reports"
        description="Reports people here sent to this server's moderators. Reports about you, or about someone who ranks as high as you, don't show."
      >
        {!rows && <MutedText role="status">Loading…</MutedText>}
        {rows?.length === 0 && <MutedText>No open reports.</MutedText>}
        {rows?.map(row => (
          <Report key={row.id} row={row} can={can} onStep={action => step(row, action)} />
        ))}
      </SettingsGroup>
      {asked && question && (
        <ConfirmDialog
          title={`${question.verb} ${asked.row.target.name}?`}
          description={question.description}
          action={question.verb}
          onConfirm={() => onStep(asked.row, asked.action)}
          onClose={() => setAsked(undefined)}
        />
      )}
    </>
  )
}

type ReportProps = {
  readonly row: ReportRow
  readonly can: ReportsSettingProps['can']
  readonly onStep: (action: ReportAction) => unknown
}

function Report({ row, can, onStep }: ReportProps) {
  const { at, reason, note, reporter, target, messageId, snapshot } = row
  const { name } = target
  return (
    <MwStack as="article" gap={2} aria-label={`Report about ${name}`}>
      <Text as="p">
        <strong>{name}</strong>
        {` · ${reason.replaceAll('_', ' ')} · reported by ${reporter.name} · ${formatShortDateTime(at)}`}
      </Text>
      {note && <Text as="p">{note}</Text>}
      {snapshot && (
        <blockquote {...stylex.props(styles.quote)}>
          <Text as="p">{snapshot.text || '(no text)'}</Text>
          {snapshot.files.length > 0 && <Meta as="p">Files: {snapshot.files.join(', ')}</Meta>}
        </blockquote>
      )}
      <MwRow gap={2} role="group" aria-label={`${reporter.name}’s report about ${name}`}>
        {messageId !== undefined && can('can_manage_messages') && (
          <Step confirm={`Deletes the reported message by ${name}`} onClick={() => onStep('deleted')}>
            Delete message
          </Step>
        )}
        {can('can_timeout') && (
          <Step confirm={`Times ${name} out for an hour`} onClick={() => onStep('timed_out')}>
            Time out 1 hour
          </Step>
        )}
        {can('can_kick') && (
          <Step confirm={`Removes ${name} from this server, with the bots they made`} onClick={() => onStep('kicked')}>
            Remove
          </Step>
        )}
        {can('can_ban') && (
          <Step confirm={`Bans ${name} from this server`} onClick={() => onStep('banned')}>
            Ban
          </Step>
        )}
        <Step variant="ghost" confirm={`Dismisses this report about ${name}`} onClick={() => onStep('dismissed')}>
          Dismiss
        </Step>
      </MwRow>
    </MwStack>
  )
}

type StepProps = Pick<ButtonProps, 'variant' | 'onClick'> & { readonly confirm?: string; readonly children: string }

const Step = ({ confirm, ...rest }: StepProps) => (
  <Button variant="outline" size="small" data-agent-confirm={confirm} {...rest} />
)

const styles = stylex.create({
  quote: {
    borderInlineStartColor: colorTokens.borderDefault,
    borderInlineStartStyle: 'solid',
    borderInlineStartWidth: '2px',
    margin: 0,
    overflowWrap: 'anywhere',
    paddingInlineStart: spaceTokens.size3,
    whiteSpace: 'pre-wrap',
  },
})
