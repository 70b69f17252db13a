import * as stylex from '@stylexjs/stylex'
import { useEffect, useEffectEvent, useState } from 'react'
import { QuietButton } from '#design/button/button.tsx'
import { MwIcon } from '#design/icons/icon.tsx'
import { MwRow } from '#design/layout/stacks.tsx'
import { ColoredFile } from '#design/preview/colored-file.tsx'
import { EmptyState } from '#design/states/empty-state.tsx'
import { LoadingLine } from '#design/states/loading-line.tsx'
import { spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { Meta, Text } from '#design/type/text.tsx'
import { failureMessage, isNetworkFailure } from '#src/backend/failure-message.ts'
import { CodeBlockFrame } from '#src/conversation/text/code-block-frame.tsx'
import { messageFileSize } from '#src/lib/file-size.ts'
import { lookUp } from '#src/lib/look-up.ts'
import { workspaceRelativePath } from '../workspace-path.ts'
import { highlightLimit, type ReadText } from './use-computer-files.ts'

type WorkspaceFileViewProps = {
  readonly path: string
  /** Known of listed files. */
  readonly size: number | undefined
  readonly onRead: (path: string) => Promise<ReadText>
  readonly onDownload: (path: string) => void
}

/** One file of a bot, read once. */
export function WorkspaceFileView({ path, size, onRead, onDownload }: WorkspaceFileViewProps) {
  const [shown, setShown] = useState<ReadText | { readonly failure: string }>()
  const read = useEffectEvent(() => onRead(path))
  useEffect(() => {
    let isCurrent = true
    const show = (next: typeof shown) => isCurrent && setShown(next)
    read().then(show, (error: unknown) => {
      const isBare = !(error instanceof Error && error.message) && !isNetworkFailure(error)
      show({ failure: isBare ? '' : failureMessage(error, "Couldn't read it.") })
    })
    return () => {
      isCurrent = false
    }
  }, [path])

  const title = workspaceRelativePath(path) + (size === undefined ? '' : ` · ${messageFileSize(size)}`)
  const download = (
    <QuietButton onClick={() => onDownload(path)}>
      <MwIcon name="download" size="small" />
      Download
    </QuietButton>
  )
  if (shown && 'text' in shown) {
    return (
      <>
        {shown.isCut && (
          <Meta as="p" role="status" className={note}>
            Only the beginning is shown. Download the file to see all of it.
          </Meta>
        )}
        <CodeBlockFrame variant="bare" title={title} actions={download}>
          <HighlightedText path={path} text={shown.text} />
        </CodeBlockFrame>
      </>
    )
  }
  return (
    <>
      <MwRow justify="between" wrap={false} className={note}>
        <Text variant="metadata" title={path}>
          {title}
        </Text>
        {download}
      </MwRow>
      {shown ? (
        <EmptyState
          icon="file"
          title={shown.failure ? "Can't show this file" : 'Not a text file'}
          description={shown.failure || 'Use Download to open it on your computer.'}
        />
      ) : (
        <LoadingLine padding={4} />
      )}
    </>
  )
}

const highlightAliases: Readonly<Record<string, string>> = {
  jsx: 'javascript',
  mjs: 'javascript',
  cjs: 'javascript',
  tsx: 'typescript',
  htm: 'xml',
  svg: 'xml',
  vue: 'xml',
}

function HighlightedText({ path, text }: { readonly path: string; readonly text: string }) {
  const ending = path.slice(path.lastIndexOf('.') + 1).toLowerCase()
  const language = lookUp(highlightAliases, ending) ?? ending
  return (
    <code className="hljs">
      <ColoredFile text={text} language={language} maxLength={highlightLimit} />
    </code>
  )
}

const styles = stylex.create({ note: { paddingBlock: spaceTokens.size2, paddingInline: spaceTokens.size3 } })
const { className: note } = stylex.props(styles.note)
