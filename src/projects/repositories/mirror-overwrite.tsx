import { HoldButton } from '#design/button/hold-button.tsx'
import { MwIcon } from '#design/icons/icon.tsx'
import { MwRow, MwStack } from '#design/layout/stacks.tsx'
import { MutedText, Text } from '#design/type/text.tsx'
import { CancelButton } from '#src/forms/cancel-button.tsx'
import { FormError } from '#src/forms/form-notes.tsx'
import { QuestionDialog } from '#src/forms/question-dialog.tsx'
import { useDialogWork } from '#src/forms/use-dialog-work.ts'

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
  const { isBusy, error, run } = useDialogWork(onOverwrite, { failure: 'Couldn’t overwrite. Try again.', onClose })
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
      onClose={onClose}
    >
      <CancelButton busy={isBusy} onClick={onClose} />
      <HoldButton
        variant="destructive"
        disabled={isBusy}
        data-agent-confirm={`Replaces ${branch} on GitHub with this project’s ${branch}. This can’t be undone.`}
        onHold={() => void run()}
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
      {count > shown.length && <MutedText as="li">and {count - shown.length} more</MutedText>}
    </MwStack>
  )
}
