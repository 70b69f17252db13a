import { useState } from 'react'
import { Button } from '#design/button/button.tsx'
import { HoldButton } from '#design/button/hold-button.tsx'
import { MwIcon } from '#design/icons/icon.tsx'
import { MwRow, MwStack } from '#design/layout/stacks.tsx'
import {
  MwAlertDialogContent,
  MwAlertDialogDescription,
  MwAlertDialogFooter,
  MwAlertDialogHeader,
  MwAlertDialogTitle,
} from '#design/overlays/alert-dialog.tsx'
import { Text } from '#design/type/text.tsx'
import { AlertDialogRoot } from '#kit/overlays/dialog/dialog-parts.tsx'
import { FormError } from '#src/forms/form-notes.tsx'
import { useBusy } from '#src/forms/use-busy.ts'

/** What GitHub has on a branch and the project hasn't. */
export type LostCommits = {
  readonly branch: string
  /** The latest of them. */
  readonly tip: string
  readonly count: number
  readonly titles: readonly string[]
}

type MirrorOverwriteProps = LostCommits & { readonly onOverwrite: () => Promise<void>; readonly onClose: () => void }

const MAX_TITLES = 5

/** Asks before a branch on GitHub is replaced with the project's. */
export function MirrorOverwrite({ branch, count, titles, onOverwrite, onClose }: MirrorOverwriteProps) {
  const [error, setError] = useState('')
  const [isBusy, overwrite] = useBusy(async () => {
    setError('')
    try {
      await onOverwrite()
      onClose()
    } catch (failure) {
      setError((failure instanceof Error && failure.message) || 'Couldn’t overwrite. Try again.')
    }
  })
  const shown = titles.slice(0, MAX_TITLES)
  const commits = count === 1 ? '1 commit that is' : `${count} commits that are`
  return (
    <AlertDialogRoot open onOpenChange={open => !open && !isBusy && onClose()}>
      <MwAlertDialogContent>
        <MwAlertDialogHeader>
          <MwAlertDialogTitle>Overwrite {branch} on GitHub?</MwAlertDialogTitle>
          <MwAlertDialogDescription>
            GitHub’s {branch} will be replaced with this project’s {branch}. {commits} only on GitHub will be removed
            from that branch. This can’t be undone.
          </MwAlertDialogDescription>
        </MwAlertDialogHeader>
        {shown.length > 0 && (
          <MwStack as="ul" padding={0} gap={1} aria-label="Commits that are only on GitHub">
            {shown.map((title, at) => (
              <MwRow as="li" key={at} gap={2} wrap={false}>
                <MwIcon name="commit" size="small" />
                <Text>{title}</Text>
              </MwRow>
            ))}
            {count > shown.length && (
              <Text as="li" muted>
                and {count - shown.length} more
              </Text>
            )}
          </MwStack>
        )}
        {error && <FormError>Couldn’t overwrite: {error}</FormError>}
        <MwAlertDialogFooter>
          <Button variant="outline" disabled={isBusy} onClick={onClose}>
            Cancel
          </Button>
          <HoldButton
            variant="destructive"
            disabled={isBusy}
            data-agent-confirm={`Replaces ${branch} on GitHub with this project’s ${branch}. This can’t be undone.`}
            onHold={() => void overwrite()}
          >
            Hold to overwrite
          </HoldButton>
        </MwAlertDialogFooter>
      </MwAlertDialogContent>
    </AlertDialogRoot>
  )
}
