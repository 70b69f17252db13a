import { type ReactNode, useState } from 'react'
import { Button, QuietButton, SmallButton } from '#design/button/button.tsx'
import { IconButton } from '#design/button/icon-button.tsx'
import { LinkButton } from '#design/button/link-button.tsx'
import { type IconName, MwIcon } from '#design/icons/icon.tsx'
import { Spinner } from '#design/indicators/spinner.tsx'
import { MwItemGroup } from '#design/items/item-list.tsx'
import { Item, ItemIcon, MwItemActions, MwItemContent, MwItemDescription, MwItemTitle } from '#design/items/item.tsx'
import { MwRow, MwStack } from '#design/layout/stacks.tsx'
import { Meta, MutedText, Text } from '#design/type/text.tsx'
import { saveFailureText } from '#src/backend/failure-message.ts'
import { FormError, FormHint } from '#src/forms/form-notes.tsx'
import { isSameRepository } from '../data/project-links.ts'
import { ActionRow } from '../rows/action-row.tsx'
import { newProjectWords } from '../rows/project-words.ts'
import { shortRepositoryName } from '../rows/work-rows.ts'
import { githubPage } from './github-page.ts'
import type { MirrorView, MirrorViewRow } from './use-mirror-status.tsx'

export type RepositoryListProps = {
  readonly canEdit: boolean
  /** The full name of the one that threads work in. */
  readonly linked?: string
  readonly others: readonly string[]
  /** On its way. */
  readonly linking?: string
  /** Says who unlinked the last one. */
  readonly unlinked?: ReactNode
  /** The project keeps code of its own. */
  readonly ownCode: boolean
  readonly mirror?: MirrorView
  readonly onChoose?: () => void
  readonly onAdd?: () => void
  readonly onRemove: (name: string) => Promise<void>
  readonly onPrimary?: (name: string) => Promise<void>
}

/** The code that a project's threads start from. */
export function RepositoryList(props: RepositoryListProps) {
  const { canEdit, linked, others, linking, unlinked, ownCode, onChoose, onAdd, onRemove, onPrimary } = props
  /** What is being changed: the name of a repository, or "unlink" for the one that is linked. */
  const [pending, setPending] = useState<string>()
  /** The repository that the question is about, whatever becomes the primary one meanwhile. */
  const [asked, setAsked] = useState<string>()
  const [error, setError] = useState('')
  const mirror = linked === undefined ? undefined : props.mirror
  const additional = others.filter(name => linked === undefined || !isSameRepository(name, linked))

  const run = async (mark: string, change: () => Promise<void>) => {
    if (pending !== undefined) return
    setPending(mark)
    setError('')
    try {
      await change()
      setAsked(undefined)
    } catch (failure) {
      setError(saveFailureText(failure))
    }
    setPending(undefined)
  }
  const isThere = (name: string) => name === linked || others.includes(name)
  const isBusy = pending !== undefined
  const addLabel = linked === undefined ? newProjectWords.linkFirst : newProjectWords.linkAnother
  return (
    <MwStack gap={3}>
      {linked === undefined ? (
        <WithoutRepository linking={linking} ownCode={ownCode} />
      ) : (
        <Row
          icon="repository"
          title={linked}
          description="Primary"
          actions={
            <>
              {canEdit && onChoose && (
                <SmallButton aria-label="Change repository" disabled={isBusy} onClick={onChoose}>
                  Change
                </SmallButton>
              )}
              {canEdit && (
                <QuietButton disabled={isBusy} onClick={() => setAsked(linked)}>
                  Unlink…
                </QuietButton>
              )}
              <IconButton
                icon="arrowUpRight"
                aria-label={`Open ${linked} on GitHub`}
                render={<a href={githubPage(linked)} target="_blank" rel="noopener noreferrer" />}
              />
            </>
          }
        >
          <LinkState mirror={mirror} />
        </Row>
      )}
      {mirror?.rows.map(row => (
        <BranchRow key={row.id} row={row} />
      ))}
      {asked !== undefined && isThere(asked) && (
        <UnlinkQuestion
          linked={asked}
          mirror={asked === linked ? mirror : undefined}
          isUnlinking={pending === 'unlink'}
          disabled={isBusy}
          onUnlink={() => void run('unlink', () => onRemove(asked))}
          onCancel={() => setAsked(undefined)}
        />
      )}
      {unlinked && <MutedText>{unlinked}</MutedText>}
      {additional.length > 0 && (
        <MwItemGroup variant="bordered" aria-label="Additional repositories">
          {additional.map(name => (
            <Row
              key={name}
              icon="repository"
              title={
                <LinkButton
                  aria-label={`Open ${name} on GitHub`}
                  render={<a href={githubPage(name)} target="_blank" rel="noopener noreferrer" />}
                >
                  {name}
                </LinkButton>
              }
              actions={
                canEdit && (
                  <>
                    {onPrimary && (
                      <QuietButton
                        aria-label={`Make primary: ${name}`}
                        disabled={isBusy}
                        onClick={() => void run(name, () => onPrimary(name))}
                      >
                        Make primary
                      </QuietButton>
                    )}
                    <QuietButton
                      aria-label={`Unlink ${name}`}
                      data-agent-confirm={`Unlinks ${name} from this project`}
                      disabled={isBusy}
                      onClick={() => void run(name, () => onRemove(name))}
                    >
                      Unlink
                    </QuietButton>
                  </>
                )
              }
            />
          ))}
        </MwItemGroup>
      )}
      {linked !== undefined && ownCode && !mirror && (
        <Row icon="fileCode" title="Project code" description="Kept, and not in use while a repository is linked" />
      )}
      {canEdit && onAdd && (
        <MwRow gap={3}>
          <SmallButton aria-label={`Add repository: ${addLabel}`} disabled={isBusy} onClick={onAdd}>
            <MwIcon name="plus" size="small" />
            {addLabel}
          </SmallButton>
          <FormHint>From this server’s GitHub connection</FormHint>
        </MwRow>
      )}
      {linked !== undefined && !onChoose && (
        <FormHint>A server owner or administrator can link or change the GitHub repository.</FormHint>
      )}
      <FormError>{error}</FormError>
    </MwStack>
  )
}

function WithoutRepository({ linking, ownCode }: Pick<RepositoryListProps, 'linking' | 'ownCode'>) {
  if (linking !== undefined) {
    return (
      <MwRow role="status" gap={2}>
        <Spinner size="small" />
        <Text>Linking {linking}…</Text>
      </MwRow>
    )
  }
  if (!ownCode)
    return <ActionRow title="No code yet" description="When a thread writes code, it’s kept in this project." />
  return (
    <Row icon="fileCode" title="Project code" description="Kept in this project">
      <Meta>Each thread works on its own branch</Meta>
    </Row>
  )
}

/** Somebody who was asked to look after the link is brought here. */
const LinkState = ({ mirror }: { readonly mirror: MirrorView | undefined }) => (
  <MwRow gap={2} tabIndex={-1} data-repository-status="">
    <MwRow gap={2} wrap={false} align="baseline">
      {mirror?.state === 'copying' ? (
        <Spinner size="small" />
      ) : (
        <MwIcon name={mirror && mirror.state !== 'matched' ? 'pause' : 'check'} size="small" />
      )}
      <Text variant="metadata" role={mirror && 'status'}>
        {mirror ? mirror.line : 'Linked through this server’s GitHub connection'}
      </Text>
    </MwRow>
    {mirror?.ways}
  </MwRow>
)

const BranchRow = ({ row: { mark, text, error, actions, note } }: { readonly row: MirrorViewRow }) => (
  <MwStack gap={2}>
    <MwRow gap={2} wrap={false} align="baseline">
      {mark === 'working' ? (
        <Spinner size="small" />
      ) : (
        <MwIcon name={mark === 'paused' ? 'pause' : 'help'} size="small" />
      )}
      <Text>{text}</Text>
    </MwRow>
    <FormError>{error}</FormError>
    {actions && <MwRow gap={2}>{actions}</MwRow>}
    {note && <FormHint>{note}</FormHint>}
  </MwStack>
)

type UnlinkQuestionProps = {
  readonly linked: string
  readonly mirror: MirrorView | undefined
  readonly isUnlinking: boolean
  readonly disabled: boolean
  readonly onUnlink: () => void
  readonly onCancel: () => void
}

const UnlinkQuestion = ({ linked, mirror, isUnlinking, disabled, onUnlink, onCancel }: UnlinkQuestionProps) => (
  <MwStack gap={2}>
    <Text as="p">
      {mirror
        ? `Unlink ${shortRepositoryName(linked)}? ${mirror.unlink}`
        : `Unlink ${linked}? Threads that are working keep going on their branch. New work that needs this code asks for a repository again.`}
    </Text>
    <MwRow gap={2}>
      <Button
        variant="destructive"
        size="small"
        data-agent-confirm={`Unlinks ${linked} from this project`}
        disabled={disabled}
        onClick={onUnlink}
      >
        {isUnlinking ? 'Unlinking…' : mirror ? 'Unlink' : 'Unlink repository'}
      </Button>
      <QuietButton disabled={disabled} onClick={onCancel}>
        Cancel
      </QuietButton>
    </MwRow>
  </MwStack>
)

type RowProps = {
  readonly icon: IconName
  readonly title: ReactNode
  readonly description?: string
  readonly actions?: ReactNode
  readonly children?: ReactNode
}

const Row = ({ icon, title, description, actions, children }: RowProps) => (
  <Item>
    <ItemIcon name={icon} />
    <MwItemContent>
      <MwItemTitle wrap>{title}</MwItemTitle>
      {description && <MwItemDescription wrap>{description}</MwItemDescription>}
      {children}
    </MwItemContent>
    {actions && <MwItemActions stack>{actions}</MwItemActions>}
  </Item>
)
