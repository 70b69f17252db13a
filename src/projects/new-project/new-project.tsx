import { type SubmitEvent, useMemo, useState, useSyncExternalStore } from 'react'
import { Button } from '#design/button/button.tsx'
import { OptionSelect } from '#design/choices/option-select.tsx'
import { Field, LabelledField, MwFieldLabel } from '#design/fields/field.tsx'
import { Input } from '#design/fields/input.tsx'
import { Textarea } from '#design/fields/textarea.tsx'
import { Spinner } from '#design/indicators/spinner.tsx'
import {
  MwDialogBody,
  MwDialogDescription,
  MwDialogFooter,
  MwDialogHeader,
  MwDialogTitle,
} from '#design/overlays/dialog-parts.tsx'
import { MwDialogContent } from '#design/overlays/dialog.tsx'
import { MwTabsList, MwTabsTab, Tabs } from '#design/tabs/tabs.tsx'
import { Meta } from '#design/type/text.tsx'
import { DialogRoot } from '#kit/overlays/dialog/dialog-parts.tsx'
import { projectRecords } from '#modules/project/records.ts'
import { serverPlaceId } from '#src/backend/backend-address.ts'
import { failureMessage } from '#src/backend/failure-message.ts'
import { DialogForm } from '#src/forms/dialog-form.tsx'
import { CancelButton } from '#src/forms/cancel-button.tsx'
import { FormError, FormHint } from '#src/forms/form-notes.tsx'
import { useBusy } from '#src/forms/use-busy.ts'
import { useFormError } from '#src/forms/use-form-error.ts'
import { MINE, textIn } from '#src/host/drafts/drafts.ts'
import { takeAll, useText } from '#src/host/drafts/use-text.ts'
import { useSteady } from '#src/lib/use-steady.ts'
import { openSettings } from '#src/navigation/settings-location.ts'
import { useRecordsView } from '#src/records/records-binding.tsx'
import type { GitHubRepositoryChoice } from '../repository-picker/github-connection.ts'
import { RepositoryPickerList } from '../repository-picker/repository-picker-list.tsx'
import { createServerGitHub } from '../repository-picker/server-github.ts'
import { newProjectWords } from '../rows/project-words.ts'
import { noContext, type ProjectContext, ProjectContextField } from './new-project-context.tsx'
import { TemplateChoice } from './template-choice.tsx'

const MAX_NAME_CHARS = 100
const MAX_GOAL_CHARS = 1_000

export type NewProjectRequest = {
  readonly serverId: string
  readonly name: string
  /** May be empty. */
  readonly goal: string
  readonly repositories: readonly GitHubRepositoryChoice[]
  readonly files: readonly File[]
  /** It starts from this one. */
  readonly templateId?: string
}

type NewProjectProps = {
  /** Where it can go, the first one before others. */
  readonly servers: readonly Server[]
  readonly viewerId: string
  readonly defaultName?: string
  /** Of a fresh start: a template begins with what it holds. */
  readonly description?: string
  /** A failure is shown in its own words. */
  readonly onSubmit: (request: NewProjectRequest) => Promise<void>
  readonly onClose: () => void
}
type Server = { readonly id: string; readonly name: string }

/** Asks what a project needs to begin. */
export function NewProject(props: NewProjectProps) {
  const { servers, viewerId, defaultName = '', description, onSubmit, onClose } = props
  const [first] = servers
  if (!first) throw new Error('A new project needs a server.')
  const [serverId, setServerId] = useState(first.id)
  const [mode, setMode] = useState<'fresh' | 'template'>('fresh')
  const [chosenId, setChosenId] = useState<string>()
  // They are still here for who comes back from the server's settings.
  const name = useText(textIn(MINE, `new-project:name:${defaultName}`), defaultName)
  const goal = useText(textIn(MINE, `new-project:goal:${defaultName}`))
  const [context, setContext] = useState<ProjectContext>(noContext)
  const [isPickingRepository, setPickingRepository] = useState(false)
  const [isOpen, setOpen] = useState(true)
  const [error, setError] = useFormError()

  const { data: templates = [] } = useRecordsView(projectRecords, 'listTemplates', { scopeId: serverPlaceId(serverId) })
  const isFromTemplate = mode === 'template' && templates.length > 0
  const template = isFromTemplate ? (templates.find(({ id }) => id === chosenId) ?? templates[0]) : undefined

  const [isBusy, create] = useBusy(async () => {
    setError('')
    const { repositories, files } = context
    const taken = takeAll([name, goal])
    try {
      await onSubmit({
        serverId,
        name: name.text.trim(),
        goal: goal.text.trim(),
        repositories,
        files,
        ...(template && { templateId: template.id }),
      })
      taken.told()
      setOpen(false)
    } catch (failure) {
      taken.refused()
      setError(failureMessage(failure, 'Couldn’t create the project. Try again.'))
    }
  })
  const submit = (event: SubmitEvent) => {
    event.preventDefault()
    // Enter in the search for repositories sends the form, too.
    if (name.text.trim() && !isPickingRepository) void create()
  }
  const changeServer = (id: string) => {
    setServerId(id)
    setContext({ ...context, repositories: [] })
    setChosenId(undefined)
    setError('')
  }

  return (
    <DialogRoot
      open={isOpen}
      onOpenChange={setOpen}
      onOpenChangeComplete={open => {
        if (!open) onClose()
      }}
    >
      <MwDialogContent initialFocus="[data-project-name]" data-follow-ignore="">
        <DialogForm onSubmit={submit}>
          {isPickingRepository ? (
            <RepositoryStep
              key={serverId}
              serverId={serverId}
              viewerId={viewerId}
              added={context.repositories}
              onAdd={repository => {
                setContext({ ...context, repositories: [...context.repositories, repository] })
                setPickingRepository(false)
              }}
              onBack={() => setPickingRepository(false)}
              onLeave={onClose}
            />
          ) : (
            <>
              <MwDialogHeader>
                <MwDialogTitle>{newProjectWords.title}</MwDialogTitle>
                {description && !isFromTemplate && <MwDialogDescription>{description}</MwDialogDescription>}
              </MwDialogHeader>
              <MwDialogBody>
                {servers.length > 1 && (
                  <LabelledField label="Server">
                    <OptionSelect
                      label="Server"
                      options={servers.map(({ id, name }) => ({ value: id, label: name }))}
                      value={serverId}
                      disabled={isBusy}
                      onChoose={changeServer}
                    />
                  </LabelledField>
                )}
                {templates.length > 0 && (
                  <Tabs
                    value={mode}
                    onValueChange={value => {
                      setMode(value === 'template' ? 'template' : 'fresh')
                      setError('')
                    }}
                  >
                    <MwTabsList aria-label="Project starting point" fill>
                      <MwTabsTab value="fresh">Start fresh</MwTabsTab>
                      <MwTabsTab value="template">From template</MwTabsTab>
                    </MwTabsList>
                  </Tabs>
                )}
                {isFromTemplate && (
                  <TemplateChoice
                    templates={templates}
                    chosen={template}
                    disabled={isBusy}
                    onChoose={setChosenId}
                    onProblem={setError}
                  />
                )}
                <Field>
                  <MwFieldLabel>{newProjectWords.nameLabel}</MwFieldLabel>
                  <Input
                    data-project-name=""
                    placeholder={newProjectWords.namePlaceholder}
                    maxLength={MAX_NAME_CHARS}
                    readOnly={isBusy}
                    value={name.shown}
                    onValueChange={name.write}
                  />
                </Field>
                <Field>
                  <MwFieldLabel>
                    {newProjectWords.goalLabel} <Meta>(optional)</Meta>
                  </MwFieldLabel>
                  <Textarea
                    rows={3}
                    placeholder={newProjectWords.goalPlaceholder}
                    maxLength={MAX_GOAL_CHARS}
                    readOnly={isBusy}
                    value={goal.shown}
                    onValueChange={goal.write}
                  />
                </Field>
                {!isFromTemplate && (
                  <ProjectContextField
                    context={context}
                    disabled={isBusy}
                    onChange={setContext}
                    onAddRepository={() => setPickingRepository(true)}
                  />
                )}
                <FormError>{error}</FormError>
              </MwDialogBody>
              <MwDialogFooter>
                <CancelButton busy={isBusy} variant="ghost" onClick={() => setOpen(false)} />
                <Button type="submit" disabled={isBusy || !name.text.trim()}>
                  {isBusy && <Spinner size="small" />}
                  {isBusy ? newProjectWords.creating : newProjectWords.create}
                </Button>
              </MwDialogFooter>
            </>
          )}
        </DialogForm>
      </MwDialogContent>
    </DialogRoot>
  )
}

type RepositoryStepProps = {
  readonly serverId: string
  readonly viewerId: string
  readonly added: readonly GitHubRepositoryChoice[]
  readonly onAdd: (repository: GitHubRepositoryChoice) => void
  readonly onBack: () => void
  /** The person goes on in the server's settings. */
  readonly onLeave: () => void
}

function RepositoryStep({ serverId, viewerId, added, onAdd, onBack, onLeave }: RepositoryStepProps) {
  const { openServerSettings } = useSteady({
    openServerSettings() {
      onLeave()
      openSettings('server-connections', 'server-github')
    },
  })
  const github = useMemo(
    () => createServerGitHub(serverId, viewerId, openServerSettings),
    [serverId, viewerId, openServerSettings],
  )
  const { phase } = useSyncExternalStore(github.subscribe, github.getSnapshot)
  return (
    <>
      <MwDialogHeader>
        <MwDialogTitle>{newProjectWords.pickerTitle}</MwDialogTitle>
      </MwDialogHeader>
      <MwDialogBody>
        <RepositoryPickerList github={github} alreadyAdded={added.map(({ fullName }) => fullName)} onSelect={onAdd} />
        {phase !== 'ready' && <FormHint>Your name and goal stay here.</FormHint>}
      </MwDialogBody>
      <MwDialogFooter>
        <Button variant="ghost" onClick={onBack}>
          Back
        </Button>
      </MwDialogFooter>
    </>
  )
}
