import { useRef } from 'react'
import { SmallButton } from '#design/button/button.tsx'
import { IconButton } from '#design/button/icon-button.tsx'
import { type IconName, MwIcon } from '#design/icons/icon.tsx'
import { MwItemGroup } from '#design/items/item-list.tsx'
import { Item, ItemIcon, MwItemActions, MwItemContent, MwItemTitle } from '#design/items/item.tsx'
import { MwRow, MwStack } from '#design/layout/stacks.tsx'
import { MwMenuContent, MwMenuItem } from '#design/menus/menu.tsx'
import { Meta, Text } from '#design/type/text.tsx'
import { MenuTrigger } from '#kit/menus/menu/menu-parts.tsx'
import { MenuRoot } from '#kit/menus/menu/menu-root.tsx'
import { UPLOAD_LIMIT_BYTES } from '#src/backend/uploads/upload-rules.ts'
import { type FileInputHandle, HiddenFileInput } from '#src/forms/file-button.tsx'
import type { GitHubRepositoryChoice } from '../repository-picker/github-connection.ts'
import { newProjectWords } from '../rows/project-words.ts'

/** What a new project's threads can use from the start. */
export type ProjectContext = {
  readonly repositories: readonly GitHubRepositoryChoice[]
  readonly files: readonly File[]
  /** Says of each file that was too large why it isn't there. */
  readonly rejected: readonly string[]
}

export const noContext: ProjectContext = { repositories: [], files: [], rejected: [] }

const LIMIT_MB = UPLOAD_LIMIT_BYTES / 1024 / 1024

export function withFiles(context: ProjectContext, picked: readonly File[]): ProjectContext {
  const { files, rejected } = context
  const tooLarge = picked.filter(({ size }) => size > UPLOAD_LIMIT_BYTES)
  return {
    ...context,
    files: [...files, ...picked.filter(file => !tooLarge.includes(file))],
    rejected: [...rejected, ...tooLarge.map(({ name }) => `${name} is over ${LIMIT_MB} MB, so it can’t be added.`)],
  }
}

type ProjectContextFieldProps = {
  readonly context: ProjectContext
  readonly disabled: boolean
  readonly onChange: (context: ProjectContext) => void
  readonly onAddRepository: () => void
}

export function ProjectContextField({ context, disabled, onChange, onAddRepository }: ProjectContextFieldProps) {
  const picker = useRef<FileInputHandle>(null)
  const rows = contextRows(context)
  return (
    <MwStack gap={2}>
      <MwStack gap={1}>
        <MwRow gap={1}>
          <Text variant="fieldLabel">Context</Text>
          <Meta>(optional)</Meta>
        </MwRow>
        <Meta>Repositories, files and folders threads can use.</Meta>
      </MwStack>
      {rows.length > 0 && (
        <MwItemGroup variant="bordered" aria-label="Context added">
          {rows.map(({ id, icon, text, isProblem, rest }) => (
            <Item key={id}>
              <ItemIcon name={icon} />
              <MwItemContent>
                <MwItemTitle wrap role={isProblem ? 'alert' : undefined}>
                  {text}
                </MwItemTitle>
              </MwItemContent>
              <MwItemActions>
                <IconButton
                  icon="close"
                  iconSize="small"
                  aria-label={newProjectWords.remove(text)}
                  disabled={disabled}
                  onClick={() => onChange(rest)}
                />
              </MwItemActions>
            </Item>
          ))}
        </MwItemGroup>
      )}
      <MwRow>
        <MenuRoot>
          <MenuTrigger render={<SmallButton disabled={disabled} />}>
            <MwIcon name="plus" size="small" />
            {newProjectWords.addContext}
          </MenuTrigger>
          <MwMenuContent align="start">
            <MwMenuItem onSelect={onAddRepository}>
              <MwIcon name="repository" size="small" />
              {newProjectWords.githubRepository}
            </MwMenuItem>
            <MwMenuItem onSelect={() => picker.current?.open()}>
              <MwIcon name="files" size="small" />
              Files
            </MwMenuItem>
          </MwMenuContent>
        </MenuRoot>
      </MwRow>
      <HiddenFileInput
        handle={picker}
        multiple
        label="Add files"
        onFiles={files => onChange(withFiles(context, files))}
      />
    </MwStack>
  )
}

type ContextRow = {
  readonly id: string
  readonly icon: IconName
  readonly text: string
  readonly isProblem?: boolean
  /** What stays when it is taken out. */
  readonly rest: ProjectContext
}

function contextRows(context: ProjectContext): readonly ContextRow[] {
  const { repositories, files, rejected } = context
  const [first] = files
  return [
    ...repositories.map(({ id, fullName }) => ({
      id: `repository/${id}`,
      icon: 'repository' as const,
      text: fullName,
      rest: { ...context, repositories: repositories.filter(other => other.id !== id) },
    })),
    ...(first
      ? [
          {
            id: 'files',
            icon: 'files' as const,
            text: files.length === 1 ? first.name : `${files.length} files`,
            rest: { ...context, files: [] },
          },
        ]
      : []),
    ...rejected.map((text, at) => ({
      id: `rejected/${at}`,
      icon: 'file' as const,
      text,
      isProblem: true,
      rest: { ...context, rejected: rejected.filter((_, index) => index !== at) },
    })),
  ]
}
