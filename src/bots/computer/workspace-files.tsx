import * as stylex from '@stylexjs/stylex'
import { type SubmitEvent, useState } from 'react'
import { Button, OutlineButton } from '#design/button/button.tsx'
import { IconButton } from '#design/button/icon-button.tsx'
import { LabelledField, MwFieldDescription, MwFieldError } from '#design/fields/field.tsx'
import { Input } from '#design/fields/input.tsx'
import { MwIcon } from '#design/icons/icon.tsx'
import { MwRow, MwStack } from '#design/layout/stacks.tsx'
import { EmptyState } from '#design/states/empty-state.tsx'
import { LoadingLine } from '#design/states/loading-line.tsx'
import { colorTokens, spaceTokens, strokeTokens } from '#design/tokens/tokens.stylex.ts'
import { MutedText, Text } from '#design/type/text.tsx'
import { isWorkspacePath, workspaceRelativePath } from '../workspace-path.ts'
import type { ComputerFile, ReadText } from './use-computer-files.ts'
import { WorkspaceFileView } from './workspace-file-view.tsx'

type WorkspaceFilesProps = {
  /** Nothing while they are listed. */
  readonly files: readonly ComputerFile[] | undefined
  readonly onLoadFiles: () => void
  readonly onRead: (path: string) => Promise<ReadText>
  readonly onDownload: (path: string) => void
}

/** Lists a bot's files, and shows one beside. */
export function WorkspaceFiles({ files, onLoadFiles, onRead, onDownload }: WorkspaceFilesProps) {
  const [typed, setTyped] = useState('')
  const [isWrong, setWrong] = useState(false)
  /** Each opening reads the file anew. */
  const [opened, setOpened] = useState<{ readonly path: string; readonly turn: number }>()

  const open = (path: string) => {
    setTyped(path)
    setOpened(last => ({ path, turn: (last?.turn ?? 0) + 1 }))
  }
  const submit = (event: SubmitEvent) => {
    event.preventDefault()
    const path = typed.trim()
    if (isWorkspacePath(path)) open(path)
    else setWrong(true)
  }
  return (
    <div {...stylex.props(styles.panes)}>
      <div {...stylex.props(styles.side)}>
        <form onSubmit={submit}>
          <LabelledField label="Open by path" invalid={isWrong}>
            <MwRow gap={2} wrap={false}>
              <Input
                placeholder="/workspace/src/main.ts"
                autoComplete="off"
                spellCheck={false}
                value={typed}
                onValueChange={text => {
                  setTyped(text)
                  setWrong(false)
                }}
              />
              <OutlineButton type="submit" disabled={!typed.trim()}>
                Open
              </OutlineButton>
            </MwRow>
            <MwFieldDescription>Open a known file, including one missing from the list.</MwFieldDescription>
            {isWrong && <MwFieldError>Enter a file path under /workspace.</MwFieldError>}
          </LabelledField>
        </form>
        <MwRow justify="between">
          <Text as="h3" variant="formLabel">
            /workspace
          </Text>
          <IconButton
            icon="rotate"
            iconSize="small"
            aria-label="Refresh files"
            title="Refresh files"
            onClick={() => {
              onLoadFiles()
              if (opened) setOpened({ ...opened, turn: opened.turn + 1 })
            }}
          />
        </MwRow>
        {files === undefined ? (
          <LoadingLine padding={4} />
        ) : files.length === 0 ? (
          <MutedText>No files listed</MutedText>
        ) : (
          <MwStack gap={1}>
            {files.map(({ path }) => (
              <Button
                key={path}
                variant={path === opened?.path ? 'secondary' : 'ghost'}
                size="small"
                align="start"
                aria-current={path === opened?.path || undefined}
                onClick={() => open(path)}
              >
                <MwIcon name="file" size="small" />
                {workspaceRelativePath(path)}
              </Button>
            ))}
          </MwStack>
        )}
      </div>
      <div {...stylex.props(styles.file)}>
        {opened ? (
          <WorkspaceFileView
            key={`${opened.turn} ${opened.path}`}
            path={opened.path}
            size={files?.find(({ path }) => path === opened.path)?.size}
            onRead={onRead}
            onDownload={onDownload}
          />
        ) : (
          <EmptyState icon="file" title="Pick a file" description="Choose from the list or open it by path." />
        )}
      </div>
    </div>
  )
}

const WIDE = '@container (min-width: 40rem)'

const styles = stylex.create({
  panes: {
    containerType: 'inline-size',
    display: 'flex',
    flexGrow: 1,
    flexWrap: 'wrap',
    minHeight: 0,
    overflowY: 'auto',
  },
  side: {
    borderInlineEndColor: colorTokens.borderDefault,
    borderInlineEndStyle: 'solid',
    borderInlineEndWidth: { default: 0, [WIDE]: strokeTokens.widthHairline },
    display: 'flex',
    flexBasis: { default: '100%', [WIDE]: '16rem' },
    flexDirection: 'column',
    flexGrow: 1,
    gap: spaceTokens.size3,
    overflowY: { default: 'visible', [WIDE]: 'auto' },
    padding: spaceTokens.size3,
    maxHeight: { default: 'none', [WIDE]: '100%' },
  },
  file: {
    display: 'flex',
    flexBasis: { default: '100%', [WIDE]: '22rem' },
    flexDirection: 'column',
    flexGrow: 3,
    maxHeight: { default: 'none', [WIDE]: '100%' },
    minWidth: 0,
    overflow: 'auto',
  },
})
