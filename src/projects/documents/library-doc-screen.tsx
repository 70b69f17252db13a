import * as stylex from '@stylexjs/stylex'
import { Suspense, useState } from 'react'
import { SmallButton } from '#design/button/button.tsx'
import { IconButton } from '#design/button/icon-button.tsx'
import { Toggle } from '#design/choices/toggle.tsx'
import { MwIcon } from '#design/icons/icon.tsx'
import { Skeleton } from '#design/indicators/skeleton.tsx'
import { MwRow, MwStack } from '#design/layout/stacks.tsx'
import { FailureCallout } from '#design/notices/failure-callout.tsx'
import { lateScreen } from '#design/states/late-screen.tsx'
import { LoadFailedInline } from '#design/states/load-failed.tsx'
import { Shield } from '#design/states/shield.tsx'
import { dimensionTokens, spaceTokens } from '#design/tokens/tokens.stylex.ts'
import type { Output } from '#modules/output/data.ts'
import { getDraft } from '#src/host/drafts/drafts.ts'
import { DocumentTitle } from './document-title.tsx'
import { HtmlPageEditor, pageText } from './html-page-editor.tsx'
import type { OpenedDoc } from './open-live-doc.ts'
import { RevisionHistory } from './revision-history.tsx'
import { useStoredContent } from './use-stored-content.ts'

const LiveDocEditor = lateScreen(async () => (await import('./live-doc-editor.tsx')).LiveDocEditor)

type LibraryDocScreenProps = {
  /** Another one needs a new screen. */
  readonly record: Output
  readonly canEdit: boolean
  readonly viewer: { readonly id: string; readonly name: string }
  readonly now: Date
  readonly whoIs: (id: string) => string | undefined
  readonly onBack: () => void
  readonly onOpenExternal: (record: Output) => void
}

/** A doc or page of the library, opened in place. */
export function LibraryDocScreen(props: LibraryDocScreenProps) {
  const { record, canEdit, viewer, now, whoIs, onBack, onOpenExternal } = props
  const { kind } = record
  const [isHistoryOpen, setHistoryOpen] = useState(false)
  const [isEditingHtml, setEditingHtml] = useState(() => getDraft(pageText(record)) !== '')
  const [tries, setTries] = useState(0)
  const { content, hasFailed } = useStoredContent(record, isHistoryOpen)
  const [opened, setOpened] = useState<OpenedDoc>()

  return (
    <MwStack gap={4}>
      <MwRow gap={2} wrap={false}>
        <IconButton
          icon="arrowLeft"
          // oxlint-disable-next-line jsx-a11y/no-autofocus -- the row that was pressed is gone
          autoFocus
          size="icon"
          aria-label="Back to library"
          title="Back to library"
          onClick={onBack}
        />
        <MwStack grow>
          <DocumentTitle record={record} canEdit={canEdit} />
        </MwStack>
        {kind === 'page' && canEdit && (
          <Toggle pressed={isEditingHtml} onPressedChange={setEditingHtml}>
            Edit HTML
          </Toggle>
        )}
        <Toggle pressed={isHistoryOpen} onPressedChange={setHistoryOpen}>
          <MwIcon name="history" size="small" />
          History
        </Toggle>
        {kind !== 'doc' && <SmallButton onClick={() => onOpenExternal(record)}>Open</SmallButton>}
      </MwRow>
      {hasFailed && (
        <FailureCallout title="Couldn’t load document">
          Couldn’t load this document. Check your connection and try again.
        </FailureCallout>
      )}
      <div {...stylex.props(styles.sides)}>
        <MwStack>
          {kind === 'doc' ? (
            <Shield
              revision={tries}
              fallback={<LoadFailedInline what="the editor" onRetry={() => setTries(tries + 1)} />}
            >
              <Suspense fallback={<Skeleton variant="card" />}>
                <LiveDocEditor
                  record={record}
                  initialContent={content}
                  canEdit={canEdit}
                  viewer={viewer}
                  onOpened={setOpened}
                />
              </Suspense>
            </Shield>
          ) : (
            <HtmlPageEditor record={record} initialContent={content} canEdit={canEdit} editing={isEditingHtml} />
          )}
        </MwStack>
        {isHistoryOpen && (
          <RevisionHistory
            record={record}
            currentContent={content ?? ''}
            canEdit={canEdit}
            now={now}
            whoIs={whoIs}
            keepLive={async () => (await opened?.revisions.keepNow()) ?? true}
            onClose={() => setHistoryOpen(false)}
          />
        )}
      </div>
    </MwStack>
  )
}

const styles = stylex.create({
  // The history stands below the text where there is no room for both.
  sides: {
    alignItems: 'start',
    display: 'grid',
    gap: spaceTokens.size4,
    gridTemplateColumns: `repeat(auto-fit, minmax(min(${dimensionTokens.widthTileLarge}, 100%), 1fr))`,
  },
})
