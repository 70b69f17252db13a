import * as stylex from '@stylexjs/stylex'
import { useState } from 'react'
import { Button } from '#design/button/button.tsx'
import { MwSegmentedControlItem, SegmentedControl } from '#design/choices/segmented-control.tsx'
import { Textarea } from '#design/fields/textarea.tsx'
import { MwGrid, MwRow, MwStack } from '#design/layout/stacks.tsx'
import { FailureCallout } from '#design/notices/failure-callout.tsx'
import { hairlines } from '#design/styles/hairlines.ts'
import { cornerTokens, dimensionTokens } from '#design/tokens/tokens.stylex.ts'
import { Caption } from '#design/type/text.tsx'
import type { Output } from '#modules/output/data.ts'
import { outputRecords } from '#modules/output/records.ts'
import { useEdit } from '#src/forms/use-edit.ts'
import { textIn } from '#src/host/drafts/drafts.ts'
import { useRecords } from '#src/records/records-binding.tsx'
import { PagePreview } from './page-preview.tsx'

type HtmlPageEditorProps = {
  readonly record: Output
  /** The stored HTML, once it is read. */
  readonly initialContent: string | undefined
  readonly canEdit: boolean
  readonly editing: boolean
}

/** Where HTML is kept that was typed and not saved, for when its writer comes back. */
export const pageText = ({ projectId, id }: Pick<Output, 'projectId' | 'id'>) =>
  textIn(projectId, `page:${projectId}:${id}`)

/** A page as it looks, beside its source while it is edited. */
export function HtmlPageEditor({ record, initialContent, canEdit, editing }: HtmlPageEditorProps) {
  const { commands } = useRecords(outputRecords)
  const [mode, setMode] = useState('split')
  const page = useEdit({
    value: initialContent ?? '',
    place: pageText(record),
    tidy: asTyped,
    async onSave(content) {
      const { projectId, id } = record
      const { ok } = await commands.update({ projectId, id, content }, { direct: true }).result
      if (!ok) throw new Error('Couldn’t save this page. Try again in a moment.')
    },
  })
  const { draft: html, status } = page
  const isSaving = status === 'saving'
  const isEditing = canEdit && editing
  const preview = (
    <PagePreview title={`${record.title} preview`} html={html} {...stylex.props(hairlines.around, styles.frame)} />
  )
  if (!isEditing) return preview
  const source = (
    <Textarea
      variant="code"
      data-follow-ignore=""
      rows={14}
      aria-label="HTML source"
      spellCheck={false}
      // What is typed before the page is read would replace it unseen.
      readOnly={isSaving || (initialContent === undefined && html === '')}
      value={html}
      onValueChange={value => page.edit(value)}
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
          {status === 'saved' && <Caption role="status">Saved</Caption>}
          {/* It may replace a newer version: the history has both. */}
          <Button size="small" disabled={isSaving || html === page.base} onClick={page.saveOver}>
            {isSaving ? 'Saving…' : 'Save'}
          </Button>
        </MwRow>
      </MwRow>
      <FailureCallout title="Page not saved">{page.error}</FailureCallout>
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

const asTyped = (html: string) => html

const styles = stylex.create({
  frame: {
    // Pages are made for white paper.
    backgroundColor: 'white',
    borderRadius: cornerTokens.cornerMedium,
    colorScheme: 'light',
    minHeight: dimensionTokens.widthTileLarge,
    width: '100%',
  },
})
