import { Field, MwFieldError } from '#design/fields/field.tsx'
import { MwStack } from '#design/layout/stacks.tsx'
import { EmptyState } from '#design/states/empty-state.tsx'
import { LoadingLine } from '#design/states/loading-line.tsx'
import { LoadFailedInline } from '#design/states/load-failed.tsx'
import { MwHeading } from '#design/type/heading.tsx'
import { MutedText } from '#design/type/text.tsx'
import { computerRecords } from '#modules/computer/records.ts'
import { useNativeView } from '#src/backend/modules/native-view.ts'
import { useBusy } from '#src/forms/use-busy.ts'
import type { RunningCommand } from '#src/records/commands/commands.ts'
import { useRecords } from '#src/records/records-binding.tsx'
import { useFailureLine } from '../rows/use-failure-line.ts'
import { computerOrder } from './computer-order.ts'
import { LocalComputerCard } from './local-computer-card.tsx'

type LocalComputersPaneProps = { readonly projectId: string; readonly canEdit: boolean }

/** Where the viewer lets a project's threads work on their own computers. */
export function LocalComputersPane({ projectId, canEdit }: LocalComputersPaneProps) {
  const { commands } = useRecords(computerRecords)
  const { status, data: computers, refresh } = useNativeView(computerRecords, 'list', {})
  const { failure, run } = useFailureLine()
  const [isBusy, act] = useBusy(async (start: () => RunningCommand, fallback: string, onDone?: () => void) => {
    if (await run(start(), fallback)) onDone?.()
  })
  const now = { direct: true }
  return (
    // An agent could let itself into the person's own computer.
    <MwStack as="section" gap={4} aria-label="Local computers" data-agent-hidden="">
      <MwStack gap={1}>
        <MwHeading level="h3">Local computers</MwHeading>
        <MutedText>
          Run this project’s threads directly on one of your desktop computers using your local tools, files, and git
          sign-in.
        </MutedText>
      </MwStack>
      {failure && (
        <Field invalid>
          <MwFieldError>{failure}</MwFieldError>
        </Field>
      )}
      {computers && computers.length > 0 ? (
        computerOrder(computers).map(device => (
          <LocalComputerCard
            key={device.id}
            device={device}
            projectId={projectId}
            canEdit={canEdit}
            busy={isBusy}
            onRunHere={on =>
              void act(
                () => commands.runHere({ deviceId: device.id, projectId, on }, now),
                'Couldn’t update which computer runs this project.',
              )
            }
            onAllowFolder={(folder, onAdded) =>
              void act(() => commands.allow({ deviceId: device.id, folder }, now), 'Couldn’t add that folder.', onAdded)
            }
            onForgetFolder={folder =>
              void act(() => commands.forget({ deviceId: device.id, folder }, now), 'Couldn’t remove that folder.')
            }
          />
        ))
      ) : computers ? (
        <EmptyState
          icon="terminal"
          title="No computers connected"
          description="Open the harborloom desktop app while signed in to connect this computer and run threads locally."
        />
      ) : status === 'error' ? (
        <LoadFailedInline what="your computers" onRetry={() => void refresh()} />
      ) : (
        <LoadingLine>Checking connected computers…</LoadingLine>
      )}
    </MwStack>
  )
}
