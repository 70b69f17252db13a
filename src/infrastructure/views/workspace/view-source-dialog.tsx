import * as stylex from '@stylexjs/stylex'
import { useMemo, useState } from 'react'
import { Button, OutlineButton, QuietButton } from '#design/button/button.tsx'
import { DialogHeading, MwDialogBody, MwDialogFooter } from '#design/overlays/dialog-parts.tsx'
import { DialogRoot, DialogTrigger } from '#kit/overlays/dialog/dialog-parts.tsx'
import { Textarea } from '#design/fields/textarea.tsx'
import { Callout, MwCalloutDescription } from '#design/notices/callout.tsx'
import { MwDialogContent } from '#design/overlays/dialog.tsx'
import { spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { useEdit } from '#src/forms/use-edit.ts'
import type { TextPlace } from '#src/host/drafts/drafts.ts'
import type { ViewDefinition } from '../format/view-definition.ts'
import { readViewSource, viewSource } from './read-view-source.ts'

type ViewSourceDialogProps = {
  readonly view: ViewDefinition
  /** Of the saved views that the view belongs to. */
  readonly revision: number
  readonly readOnly: boolean
  /** Gets the revision over which the first edit was made. */
  readonly onPreview: (view: ViewDefinition, revision: number) => void
  /** There the edited source outlasts the dialog, and the view. */
  readonly place?: TextPlace
  readonly open?: boolean
  readonly onOpenChange?: (open: boolean) => void
}

/** Shows a view as JSON. What is edited stays until it is previewed, also while the dialog is closed. */
export function ViewSourceDialog(props: ViewSourceDialogProps) {
  const { view, revision, readOnly, onPreview, place, open, onOpenChange } = props
  const [isOpen, setOpen] = useState(false)
  const saved = useMemo(() => viewSource(view), [view])
  const written = useEdit({ value: saved, place, onSave: () => {} }) // whoever gets the preview saves it
  const [problems, setProblems] = useState<readonly string[]>([])
  const changeOpen = (next: boolean) => {
    setOpen(next)
    onOpenChange?.(next)
  }
  const isEdited = written.draft !== written.base
  // What an earlier visit left may be over any older revision.
  const [firstEditAt, setFirstEditAt] = useState(written.status === 'overtaken' ? 0 : revision)
  const madeAt = isEdited ? firstEditAt : revision
  const preview = (byAgent: boolean) => {
    const source = readViewSource(written.draft)
    if ('problems' in source) {
      setProblems(source.problems)
      if (byAgent) throw new Error(source.problems.join('\n'))
      return
    }
    setProblems([])
    written.revert()
    onPreview(source.view, madeAt)
    changeOpen(false)
  }

  return (
    <DialogRoot open={open ?? isOpen} onOpenChange={changeOpen}>
      <DialogTrigger render={<QuietButton />}>Source</DialogTrigger>
      <MwDialogContent size="wide">
        <DialogHeading title="Dashboard source">
          {`Layout, data bindings and actions as JSON. ${
            readOnly
              ? 'You can inspect the source. An editor needs to preview and save this view.'
              : 'Preview changes before saving.'
          } Live readings and credentials aren’t included.`}
        </DialogHeading>
        <MwDialogBody {...stylex.props(styles.body)}>
          {madeAt !== revision && (
            <Callout variant="warning" role="alert">
              <MwCalloutDescription>
                The saved views changed while you were editing. Your source is kept; saving this older version will be
                refused.
              </MwCalloutDescription>
            </Callout>
          )}
          {problems.length > 0 && (
            <Callout variant="destructive" role="alert">
              {problems.map(problem => (
                <MwCalloutDescription key={problem}>{problem}</MwCalloutDescription>
              ))}
            </Callout>
          )}
          <Textarea
            variant="code"
            rows={16}
            aria-label="Dashboard JSON"
            spellCheck={false}
            readOnly={readOnly}
            aria-invalid={problems.length > 0}
            className={source}
            value={written.draft}
            onValueChange={next => {
              if (!isEdited) setFirstEditAt(revision)
              written.edit(next)
              setProblems([])
            }}
          />
        </MwDialogBody>
        <MwDialogFooter>
          <OutlineButton onClick={() => changeOpen(false)}>Close source</OutlineButton>
          {!readOnly && (
            <Button onClick={(_, { source: pressedBy }) => preview(pressedBy === 'agent')}>Preview changes</Button>
          )}
        </MwDialogFooter>
      </MwDialogContent>
    </DialogRoot>
  )
}

const styles = stylex.create({
  body: { display: 'grid', gap: spaceTokens.size3, gridTemplateColumns: 'minmax(0, 1fr)' },
  source: { maxHeight: '60dvh', minHeight: '16rem', overflow: 'auto' },
})

const { className: source } = stylex.props(styles.source)
