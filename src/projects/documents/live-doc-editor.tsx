import * as stylex from '@stylexjs/stylex'
import { useRef, useState, useSyncExternalStore } from 'react'
import { MwStack } from '#design/layout/stacks.tsx'
import { FailureCallout } from '#design/notices/failure-callout.tsx'
import { focusStyles } from '#design/styles/focus-styles.ts'
import { hairlines } from '#design/styles/hairlines.ts'
import { cornerTokens, spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { typography } from '#design/type/typography.ts'
import type { Output } from '#modules/output/data.ts'
import { outputRecords } from '#modules/output/records.ts'
import { Readable } from '#src/agent/components/readable.tsx'
import { useDepsEffect, useMountEffect } from '#src/lib/use-effects.ts'
import { useStore } from '#src/lib/use-store.ts'
import { usePersistence, useRecords } from '#src/records/records-binding.tsx'
import { FormattingToolbar } from './formatting-toolbar.tsx'
import { LiveDocStatusBar } from './live-doc-status-bar.tsx'
import { type OpenedDoc, openLiveDoc, type Viewer } from './open-live-doc.ts'

type LiveDocEditorProps = {
  readonly record: Output
  /** The stored Markdown, once it is read. */
  readonly initialContent: string | undefined
  readonly canEdit: boolean
  readonly viewer: Viewer
  /** Gets the document while it is open. */
  readonly onOpened: (doc: OpenedDoc | undefined) => void
}

/** A document that people and agents write together. It belongs to the record that it was first shown with. */
export function LiveDocEditor({ record, initialContent, canEdit, viewer, onOpened }: LiveDocEditorProps) {
  const { commands } = useRecords(outputRecords)
  const persistence = usePersistence()
  const surface = useRef<HTMLDivElement>(null)
  const [opened, setOpened] = useState<OpenedDoc>()

  useMountEffect(() => {
    if (!surface.current) return
    const { projectId, id } = record
    const keep = async (content: string) => {
      const { result } = commands.update({ projectId, id, content, source: 'live' }, { direct: true })
      return (await result).ok
    }
    const doc = openLiveDoc({ element: surface.current, className: text, record, viewer, persistence, keep })
    setOpened(doc)
    onOpened(doc)
    return () => {
      onOpened(undefined)
      doc.close()
    }
  })
  useDepsEffect([opened, canEdit], () => opened?.setCanEdit(canEdit))
  useDepsEffect([opened, initialContent], () => {
    if (initialContent !== undefined) opened?.setStored(initialContent)
  })
  useDepsEffect([opened, record.title], () => opened?.editor.view.dom.setAttribute('aria-label', record.title))
  return (
    <MwStack gap={3}>
      {opened && <LiveDocHead {...opened} canEdit={canEdit} />}
      <Readable
        ref={surface}
        onWrite={change => opened?.write(change)}
        data-live-doc-editor="true"
        data-agent-subject={record.title}
      />
    </MwStack>
  )
}

function LiveDocHead({ editor, connection, revisions, canEdit }: OpenedDoc & Pick<LiveDocEditorProps, 'canEdit'>) {
  const { status, collaborators, canWrite } = useSyncExternalStore(connection.subscribe, connection.getSnapshot)
  const revision = useStore(revisions.state)
  const isWritable = canEdit && canWrite
  return (
    <>
      <LiveDocStatusBar
        status={status}
        editable={isWritable}
        collaborators={collaborators}
        saveNote={revision === 'saving' ? 'Saving…' : revision === 'saved' ? 'Saved' : undefined}
      />
      {isWritable && <FormattingToolbar editor={editor} />}
      {revision === 'failed' && (
        <FailureCallout title="Revision not saved">
          Couldn’t save a revision. Your live edits are still synced — try again.
        </FailureCallout>
      )}
    </>
  )
}

const styles = stylex.create({
  text: {
    borderRadius: cornerTokens.cornerMedium,
    display: 'flex',
    flexDirection: 'column',
    gap: spaceTokens.size2,
    minHeight: '18rem',
    overflowWrap: 'anywhere',
    padding: spaceTokens.size4,
  },
})
const { className: text } = stylex.props(typography.body, focusStyles.ring, hairlines.around, styles.text)
