import * as stylex from '@stylexjs/stylex'
import { useState } from 'react'
import { Button } from '#design/button/button.tsx'
import { MwSegmentedControlItem, SegmentedControl } from '#design/choices/segmented-control.tsx'
import { Textarea } from '#design/fields/textarea.tsx'
import { MwGrid, MwRow, MwStack } from '#design/layout/stacks.tsx'
import { colorTokens, cornerTokens, dimensionTokens, strokeTokens } from '#design/tokens/tokens.stylex.ts'
import { Text } from '#design/type/text.tsx'
import type { Output } from '#modules/output/data.ts'
import { outputRecords } from '#modules/output/records.ts'
import { useBusy } from '#src/forms/use-busy.ts'
import { getDraft, setDraft } from '#src/host/drafts/drafts.ts'
import { useRecords } from '#src/records/records-binding.tsx'
import { FailureCallout } from '../rows/failure-callout.tsx'
import { PagePreview } from './page-preview.tsx'

type HtmlPageEditorProps = {
  readonly record: Output
  /** The stored HTML, once it is read. */
  readonly initialContent: string | undefined
  readonly canEdit: boolean
  readonly editing: boolean
}

/** Where HTML is kept that was typed and not saved, for when its writer comes back. */
export const pageDraft = ({ projectId, id }: Pick<Output, 'projectId' | 'id'>) => `page:${projectId}:${id}`

/** A page as it looks, beside its source while it is edited. */
export function HtmlPageEditor({ record, initialContent, canEdit, editing }: HtmlPageEditorProps) {
  const { commands } = useRecords(outputRecords)
  const [mode, setMode] = useState('split')
  const [given, setGiven] = useState(initialContent)
  /** What was read or saved last. */
  const [base, setBase] = useState(initialContent ?? '')
  const draft = pageDraft(record)
  const [html, setHtml] = useState(getDraft(draft) || base)
  const [note, setNote] = useState<string>()
  const [error, setError] = useState<string>()
  // A newer version leaves alone what somebody is typing. The history has both.
  if (initialContent !== undefined && initialContent !== given) {
    setGiven(initialContent)
    setBase(initialContent)
    if (html === base) setHtml(initialContent)
  }
  const [isSaving, save] = useBusy(async () => {
    setError(undefined)
    setNote(undefined)
    const { projectId, id } = record
    const settled = await commands.update({ projectId, id, content: html }, { direct: true }).result
    if (!settled.ok) return setError('Couldn’t save this page. Try again in a moment.')
    setBase(html)
    if (getDraft(draft) === html) setDraft(draft, '')
    setNote('Saved')
  })
  const isEditing = canEdit && editing
  const preview = <PagePreview title={`${record.title} preview`} html={html} className={frame} />
  if (!isEditing) return preview
  const source = (
    <Textarea
      variant="code"
      rows={14}
      aria-label="HTML source"
      spellCheck={false}
      value={html}
      onValueChange={value => {
        setHtml(value)
        setDraft(draft, value === base ? '' : value)
        setNote(undefined)
      }}
    />
  )
  return (
    <MwStack gap={3}>
      <MwRow justify="between" gap={2}>
        <SegmentedControl size="small" aria-label="Show" value={mode} onValueChange={value => setMode(value ?? mode)}>
          <MwSegmentedControlItem value="split">Split</MwSegmentedControlItem>
          <MwSegmentedControlItem value="code">HTML</MwSegmentedControlItem>
        </SegmentedControl>
        <MwRow gap={2}>
          {note && (
            <Text role="status" variant="caption" muted>
              {note}
            </Text>
          )}
          <Button size="small" disabled={isSaving || html === base} onClick={() => void save()}>
            {isSaving ? 'Saving…' : 'Save'}
          </Button>
        </MwRow>
      </MwRow>
      <FailureCallout title="Page not saved">{error}</FailureCallout>
      {mode === 'split' ? (
        <MwGrid gap={3} tile="large">
          {preview}
          {source}
        </MwGrid>
      ) : (
        source
      )}
    </MwStack>
  )
}

const styles = stylex.create({
  frame: {
    // Pages are made for white paper.
    backgroundColor: 'white',
    borderColor: colorTokens.borderDefault,
    borderRadius: cornerTokens.cornerMedium,
    borderStyle: 'solid',
    borderWidth: strokeTokens.widthHairline,
    colorScheme: 'light',
    minHeight: dimensionTokens.widthTileLarge,
    width: '100%',
  },
})
const { className: frame } = stylex.props(styles.frame)
