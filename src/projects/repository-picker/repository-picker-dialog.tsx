import { useState, useSyncExternalStore } from 'react'
import { Button } from '#design/button/button.tsx'
import { Spinner } from '#design/indicators/spinner.tsx'
import { Item, ItemIcon, ItemText } from '#design/items/item.tsx'
import { MwStack } from '#design/layout/stacks.tsx'
import { DialogHeading, MwDialogBody, MwDialogFooter } from '#design/overlays/dialog-parts.tsx'
import { MwDialogContent } from '#design/overlays/dialog.tsx'
import { Text } from '#design/type/text.tsx'
import { RadioGroup, RadioRoot } from '#kit/controls/radio-group/radio-parts.tsx'
import { DialogRoot } from '#kit/overlays/dialog/dialog-parts.tsx'
import { CancelButton } from '#src/forms/cancel-button.tsx'
import { FormError, FormHint } from '#src/forms/form-notes.tsx'
import { useDialogWork } from '#src/forms/use-dialog-work.ts'
import { isSameRepository } from '../data/project-links.ts'
import type { GitHubConnection, GitHubRepositoryChoice } from './github-connection.ts'
import { RepositoryPickerList } from './repository-picker-list.tsx'
import type { RepositoryChoice, RepositoryQuestion } from './repository-rules.ts'

type RepositoryPickerDialogProps = {
  readonly github: GitHubConnection
  /** The full name of the one that is replaced. */
  readonly current?: string
  /** Another one is linked beside those that are. */
  readonly additional?: boolean
  readonly alreadyAdded?: readonly string[]
  /** Has to be answered first, except for a repository that takes another's place. */
  readonly ask?: RepositoryQuestion
  /** Whether a repository has any code yet. */
  readonly hasCode?: (fullName: string) => Promise<boolean>
  /** The project has. */
  readonly ownCode?: boolean
  readonly note?: string
  readonly onSelect: (repository: GitHubRepositoryChoice, choice?: RepositoryChoice) => Promise<void>
  readonly onClose: () => void
}

type Picked = { readonly repository: GitHubRepositoryChoice; readonly generation?: string }

/** Links a repository to a project, or another in its place. */
export function RepositoryPickerDialog(props: RepositoryPickerDialogProps) {
  const { github, current, additional = false, alreadyAdded = [], ask, hasCode, ownCode = false, note } = props
  const { phase, generation, repositories } = useSyncExternalStore(github.subscribe, github.getSnapshot)
  const [isOpen, setOpen] = useState(true)
  const [picked, setPicked] = useState<Picked>()
  const [withCode, setWithCode] = useState<string>()
  const [choice, setChoice] = useState<RepositoryChoice>()

  const failure = 'Couldn’t link the repository. Try again.'
  const { isBusy, error, setError, run } = useDialogWork(props.onSelect, { failure, onClose: () => setOpen(false) })
  const pick = (repository: GitHubRepositoryChoice) => {
    setPicked({ repository, generation })
    setError('')
    setWithCode(undefined)
    if (!ask || !hasCode) return
    const { fullName } = repository
    hasCode(fullName).then(
      has => has && setWithCode(fullName),
      () => {}, // then it isn't mentioned
    )
  }
  const repository = phase === 'ready' && picked?.generation === generation ? picked?.repository : undefined
  const isKnown = repositories.some(({ fullName }) => fullName === repository?.fullName)
  const isAdded = alreadyAdded.some(name => repository && isSameRepository(name, repository.fullName))
  const counted = isKnown && !isAdded ? repository : undefined
  const isReplacing = current !== undefined && counted && !isSameRepository(current, counted.fullName)
  const question = isReplacing ? undefined : ask

  const { title, description, action } = textsOf(additional, current)
  return (
    <DialogRoot open={isOpen} onOpenChange={setOpen} onOpenChangeComplete={open => !open && props.onClose()}>
      <MwDialogContent initialFocus="[data-repository-search]">
        <DialogHeading title={title}>{description}</DialogHeading>
        <MwDialogBody>
          <RepositoryPickerList
            github={github}
            alreadyAdded={alreadyAdded}
            selectedId={counted?.id}
            disabled={isBusy}
            onSelect={pick}
          />
          {question && counted && (
            <Question
              ask={question}
              bothHaveCode={ownCode && withCode === counted.fullName}
              choice={choice}
              onChoice={setChoice}
            />
          )}
          {note && <FormHint>{note}</FormHint>}
          <FormError>{error}</FormError>
        </MwDialogBody>
        <MwDialogFooter>
          <CancelButton busy={isBusy} variant="ghost" onClick={() => setOpen(false)} />
          {phase === 'ready' && (
            <Button
              disabled={isBusy || !counted || (question && !choice)}
              data-agent-confirm="Lets threads read and change this repository"
              onClick={() => counted && void run(counted, question && choice)}
            >
              {isBusy && <Spinner size="small" />}
              {isBusy ? (additional ? 'Adding…' : 'Linking…') : action}
            </Button>
          )}
        </MwDialogFooter>
      </MwDialogContent>
    </DialogRoot>
  )
}

function textsOf(additional: boolean, current: string | undefined) {
  if (additional) {
    return {
      title: 'Link another repository',
      description: 'Link another repository this project can work with. The primary one stays as it is.',
      action: 'Link repository',
    }
  }
  if (current !== undefined) {
    return {
      title: 'Change linked repository',
      description: `Replaces ${current} as this project’s primary repository. Threads that start after this work in the new one.`,
      action: 'Replace linked repository',
    }
  }
  return {
    title: 'Link a repository',
    description: 'Choose the GitHub repository this project will work in.',
    action: 'Link repository',
  }
}

type QuestionProps = {
  readonly ask: RepositoryQuestion
  readonly bothHaveCode: boolean
  readonly choice: RepositoryChoice | undefined
  readonly onChoice: (choice: RepositoryChoice) => void
}

const BOTH_HAVE_CODE = ' This project and the repository both have code. After linking, you’ll pick whose main to keep.'

const Question = ({ ask: { label, options }, bothHaveCode, choice, onChoice }: QuestionProps) => (
  <MwStack gap={2}>
    <Text variant="fieldLabel">{label}</Text>
    <RadioGroup
      aria-label={label}
      value={choice ?? ''}
      onValueChange={value => {
        const option = options.find(known => known.value === value)
        if (option) onChoice(option.value)
      }}
    >
      {options.map(({ value, name, line }) => (
        <Item key={value} interactive selected={value === choice} render={<RadioRoot value={value} />}>
          <ItemIcon name={value === choice ? 'checkCircle' : 'circle'} />
          <ItemText title={name} wrap>
            {line}
            {value === 'mirror' && bothHaveCode && BOTH_HAVE_CODE}
          </ItemText>
        </Item>
      ))}
    </RadioGroup>
  </MwStack>
)
