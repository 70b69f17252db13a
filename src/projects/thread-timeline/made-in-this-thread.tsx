import { MwStack } from '#design/layout/stacks.tsx'
import { FailureCallout } from '#design/notices/failure-callout.tsx'
import { Text } from '#design/type/text.tsx'
import { useToday } from '#src/lib/time/clock.ts'
import { OutputRow } from '../library/output-row.tsx'
import { useOpenOutput } from '../library/use-open-output.ts'
import { useProjectOutputs } from '../library/use-project-outputs.ts'

type MadeInThisThreadProps = { readonly projectId: string; readonly threadId: string }

/** What came out of a thread, below its messages. */
export function MadeInThisThread({ projectId, threadId }: MadeInThisThreadProps) {
  const outputs = useProjectOutputs(projectId, threadId)
  const { openingId, problem, open } = useOpenOutput()
  const now = useToday()
  if (outputs.length === 0) return null
  return (
    <MwStack as="section" aria-label="Made in this thread" gap={2}>
      <Text as="h3" variant="label">
        Made in this thread
      </Text>
      <FailureCallout title={problem?.title}>{problem?.detail}</FailureCallout>
      {outputs.map(output => (
        <OutputRow
          key={output.id}
          output={output}
          now={now}
          busy={output.id === openingId}
          onOpen={chosen => void open(chosen)}
        />
      ))}
    </MwStack>
  )
}
