import { useState } from 'react'
import { Button } from '#design/button/button.tsx'
import { HoldButton } from '#design/button/hold-button.tsx'
import { MwIcon } from '#design/icons/icon.tsx'
import { MwRow, MwStack } from '#design/layout/stacks.tsx'
import { Text } from '#design/type/text.tsx'
import { failureMessage } from '#src/backend/failure-message.ts'
import { FormError } from '#src/forms/form-notes.tsx'
import { QuestionDialog } from '#src/forms/question-dialog.tsx'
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
      setError(failureMessage(failure, 'Couldn’t overwrite. Try again.'))
    }
  })
  const commits = count === 1 ? '1 commit that is' : `${count} commits that are`
  return (
    <QuestionDialog
      title={`Overwrite ${branch} on GitHub?`}
      description={`GitHub’s ${branch} will be replaced with this project’s ${branch}. ${commits} only on GitHub will be removed from that branch. This can’t be undone.`}
      details={
        <>
          <LostTitles titles={titles} count={count} />
          {error && <FormError>Couldn’t overwrite: {error}</FormError>}
        </>
      }
      onClose={() => !isBusy && onClose()}
    >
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
    </QuestionDialog>
  )
}

function LostTitles({ titles, count }: Pick<LostCommits, 'titles' | 'count'>) {
  const shown = titles.slice(0, MAX_TITLES)
  if (shown.length === 0) return null
  return (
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
  )
}
