import { SmallButton } from '#design/button/button.tsx'
import { useCopied } from '#design/button/use-copied.ts'
import { MwStackTraceFrame, MwStackTraceMessage, StackTrace } from '#design/charts/stack-trace.tsx'
import { MwIcon } from '#design/icons/icon.tsx'
import { MwRow, MwStack } from '#design/layout/stacks.tsx'
import { MwTableCell, MwTableRow } from '#design/table/table.tsx'
import { Meta, Text } from '#design/type/text.tsx'
import type { OpsErrorIssue } from '#modules/ops/data.ts'

/** Where an error comes from, below its row. */
export function ErrorStackRow({ issue }: { readonly issue: OpsErrorIssue }) {
  const { externalId, title, frame, culprit, release, status } = issue
  const message = `${externalId}: ${title}`
  const { isCopied, copy } = useCopied()
  return (
    <MwTableRow>
      <MwTableCell colSpan={6}>
        <MwStack gap={2} paddingBlock={2}>
          <MwRow justify="between" gap={3}>
            <MwRow gap={2}>
              <Text variant="code">{externalId}</Text>
              <Meta>
                {release} · {culprit} · {status}
              </Meta>
            </MwRow>
            <SmallButton onClick={() => copy(`${message}\n${frame}`)}>
              <MwIcon name={isCopied ? 'check' : 'copy'} size="small" />
              {isCopied ? 'Copied' : 'Copy stack'}
            </SmallButton>
          </MwRow>
          <StackTrace aria-label={`Stack trace for ${externalId}`}>
            <MwStackTraceMessage>{message}</MwStackTraceMessage>
            <MwStackTraceFrame location={culprit}>{frame}</MwStackTraceFrame>
          </StackTrace>
        </MwStack>
      </MwTableCell>
    </MwTableRow>
  )
}
