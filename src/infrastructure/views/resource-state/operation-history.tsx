import * as stylex from '@stylexjs/stylex'
import { useEffect, useEffectEvent, useState } from 'react'
import { SmallButton } from '#design/button/button.tsx'
import { MwRow } from '#design/layout/stacks.tsx'
import { FailureCallout } from '#design/notices/failure-callout.tsx'
import { hairlines } from '#design/styles/hairlines.ts'
import { spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { MwHeading } from '#design/type/heading.tsx'
import { Meta, Note, Text } from '#design/type/text.tsx'
import { createLatest } from '#src/lib/latest.ts'
import {
  type OperationHistoryRecord,
  type OperationHistoryResult,
  operationHistoryResult,
} from '../runtime/operation-history-result.ts'
import type { ResourceCommandsGateway } from '../runtime/resource-commands.ts'
import { LocalTime } from './local-time.tsx'

const historyOutcomeTexts: Readonly<Record<OperationHistoryRecord['outcome'], string>> = {
  proposed: 'Review prepared; no submission recorded.',
  pending: 'Submission recorded; its outcome is not confirmed.',
  accepted: 'Command accepted; completion is not confirmed.',
  returned: 'A result was returned.',
  conflict: 'The change conflicted with the current resource.',
  unavailable: 'The operation was unavailable.',
  unknown: 'The submission result is unknown. Check the resource before another change.',
  failed: 'The operation failed before submission was confirmed.',
}

type HistoryProps = {
  readonly nodeId: string
  readonly label: string
  readonly read: ResourceCommandsGateway['history']
}
type OptionalProps = Pick<HistoryProps, 'nodeId'> & Partial<HistoryProps>

/** What was run lately against a resource. Reading it repeats nothing. */
export const OperationHistory = ({ nodeId, label = 'this resource', read }: OptionalProps) =>
  read && <History key={nodeId} nodeId={nodeId} label={label} read={read} />

type Loaded = { readonly pending: boolean; readonly hasFailed: boolean; readonly value?: OperationHistoryResult }

function useHistory(nodeId: string, read: ResourceCommandsGateway['history']) {
  const [state, setState] = useState<Loaded>({ pending: true, hasFailed: false })
  const [beginReading] = useState(createLatest)
  const readHistory = (recordId?: string) => {
    const isLatest = beginReading()
    const settle = (value?: OperationHistoryResult) => {
      if (!isLatest()) return
      const isFitting = value?.nodeId === nodeId
      setState(last => ({ pending: false, hasFailed: !isFitting, value: isFitting ? value : last.value }))
    }
    void read(nodeId, recordId).then(
      answer => settle(operationHistoryResult.safeParse(answer).data),
      () => settle(),
    )
  }
  const readFirst = useEffectEvent(() => readHistory())
  useEffect(() => readFirst(), [nodeId, read])
  const refresh = (recordId?: string) => {
    setState(last => ({ ...last, pending: true, hasFailed: false }))
    readHistory(recordId)
  }
  return [state, refresh] as const
}

function History({ nodeId, label, read }: HistoryProps) {
  const [{ pending, hasFailed, value }, refresh] = useHistory(nodeId, read)
  return (
    <section aria-label={`Recent operations for ${label}`} aria-busy={pending} {...stylex.props(styles.section)}>
      <MwRow justify="between" gap={2}>
        <MwHeading level="h3">{`Recent operations · ${label}`}</MwHeading>
        <SmallButton aria-label={`Refresh operation history for ${label}`} disabled={pending} onClick={() => refresh()}>
          Refresh operation history
        </SmallButton>
      </MwRow>
      <Meta as="p">These records survive reopening the view. Status checks only read; they don’t retry a change.</Meta>
      {hasFailed && (
        <FailureCallout>
          Operation history could not be checked. Check the connection and try again. Earlier readings are kept.
        </FailureCallout>
      )}
      {value?.records.length === 0 && <Note>No recent operations were found for this connection.</Note>}
      {value && value.records.length > 0 && (
        <ul {...stylex.props(styles.list)}>
          {value.records.map(record => (
            <li key={record.id} {...stylex.props(hairlines.above, styles.record)}>
              <Record record={record} label={label} pending={pending} onCheck={() => refresh(record.id)} />
            </li>
          ))}
        </ul>
      )}
      {value?.more && <Meta as="p">More records may be available in the audit log.</Meta>}
    </section>
  )
}

type RecordProps = {
  readonly record: OperationHistoryRecord
  readonly label: string
  readonly pending: boolean
  readonly onCheck: () => void
}

const Record = ({ record, label, pending, onCheck }: RecordProps) => (
  <>
    <Text as="p">
      <code>{record.operationId}</code> · <LocalTime at={record.at} /> · {historyOutcomeTexts[record.outcome]}
      {record.verification === 'verified' && ' The recorded readback verified the supplied fields or identity.'}
    </Text>
    {record.progress && (
      <Meta as="p">
        Observed workflow status: {record.progress.status} · <LocalTime at={record.progress.checkedAt} />. This is a
        provider reading, separate from the submission outcome.
      </Meta>
    )}
    {record.reference === 'submitted' && (
      <Meta as="p">
        This reference came from the submitted instance ID. Finding it doesn’t prove that submission finished.
      </Meta>
    )}
    {record.reconciliation === 'unsupported' ? (
      <Meta as="p">
        No supported automatic status check is recorded. Read the resource and compare it with your draft.
      </Meta>
    ) : (
      <SmallButton
        aria-label={`Check provider status for ${record.operationId} in ${label} at ${new Date(record.at).toISOString()}`}
        disabled={pending}
        onClick={onCheck}
      >
        Check provider status
      </SmallButton>
    )}
    {record.reconciliation === 'unavailable' && (
      <Meta as="p">The provider status is unavailable. The earlier reading and original outcome are kept.</Meta>
    )}
  </>
)

const styles = stylex.create({
  section: { display: 'grid', gap: spaceTokens.size3, minWidth: 0 },
  list: { display: 'grid', listStyle: 'none', margin: 0, padding: 0 },
  record: {
    display: 'grid',
    gap: spaceTokens.size2,
    justifyItems: 'start',
    paddingBlock: spaceTokens.size3,
  },
})
