import * as stylex from '@stylexjs/stylex'
import { useId, useState } from 'react'
import { Button, OutlineButton, SmallButton } from '#design/button/button.tsx'
import { MwFieldError } from '#design/fields/field.tsx'
import { Textarea } from '#design/fields/textarea.tsx'
import { MwIcon } from '#design/icons/icon.tsx'
import { MwRow, MwStack } from '#design/layout/stacks.tsx'
import { DialogHeading, MwDialogBody, MwDialogFooter } from '#design/overlays/dialog-parts.tsx'
import { Dialog } from '#design/overlays/dialog.tsx'
import { spinning } from '#design/styles/motion-styles.ts'
import { spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { Label } from '#design/type/label.tsx'
import { Meta } from '#design/type/text.tsx'
import { FormError } from '#src/forms/form-notes.tsx'
import { QuestionDialog } from '#src/forms/question-dialog.tsx'
import { MAX_INSTRUCTIONS } from '../routing/routing-choice.ts'
import { RoutingExample } from './routing-example.tsx'
import { FallbackModel, RoutingModels } from './routing-models.tsx'
import { type RoutingDraftProps, useRoutingDraft } from './use-routing-draft.ts'

type CustomRoutingEditorProps = RoutingDraftProps & {
  /** The bot's. */
  readonly name: string
}

/** Writes how a bot picks its model. Nothing of it is lost without being asked about. */
export function CustomRoutingEditor({ name, ...routing }: CustomRoutingEditorProps) {
  const { models, onClose } = routing
  const id = useId()
  const draft = useRoutingDraft(routing)
  const [isAsking, setAsking] = useState(false)
  const { choice, problems, hasDraft, isChanged, isBusy, running, error, edit } = draft
  const selected = models.filter(model => choice.candidates.includes(model.id))
  const close = () => {
    if (isBusy) return
    if (hasDraft) setAsking(true)
    else onClose()
  }
  return (
    <Dialog
      open
      onOpenChange={(open, details) => {
        if (open) return
        details.cancel()
        close()
      }}
      size="wide"
    >
      <DialogHeading title={`Custom routing for ${name}`}>Choose models and describe when to use them.</DialogHeading>
      <MwDialogBody>
        <fieldset disabled={isBusy} {...stylex.props(styles.fields)}>
          <MwStack gap={2} align="start">
            <Label htmlFor={id}>Routing instructions</Label>
            <Textarea
              id={id}
              rows={6}
              maxLength={MAX_INSTRUCTIONS}
              placeholder="Write or paste your routing instructions…"
              {...stylex.props(styles.instructions)}
              value={choice.prompt}
              onValueChange={prompt => edit({ prompt })}
            />
            <MwRow gap={2}>
              <SmallButton
                disabled={isBusy || !choice.prompt.trim() || models.length === 0}
                onClick={() => void draft.match()}
              >
                <MwIcon name="rotate" size="small" className={running === 'generate' ? turning : undefined} />
                {running === 'generate' ? 'Matching models…' : 'Match models to instructions'}
              </SmallButton>
              {draft.hasMatched && <Meta role="status">Models and fallback updated.</Meta>}
            </MwRow>
          </MwStack>
          <RoutingModels
            models={models}
            choice={choice}
            search={draft.search}
            onSearch={draft.setSearch}
            onEdit={edit}
          />
          <FallbackModel
            models={selected}
            value={choice.fallback}
            disabled={isBusy}
            onChange={fallback => edit({ fallback })}
          />
          {choice.prompt.trim() && <RoutingExample draft={draft} models={models} />}
        </fieldset>
      </MwDialogBody>
      {hasDraft && problems.length > 0 && (
        <MwFieldError match role="alert">
          {problems.join(' ')}
        </MwFieldError>
      )}
      <FormError>{error}</FormError>
      <MwDialogFooter justify="between">
        <Meta role="status">{isChanged ? 'Unsaved changes' : 'Only used by this bot'}</Meta>
        <MwRow gap={2}>
          <OutlineButton disabled={isBusy} onClick={close}>
            {isChanged ? 'Cancel' : 'Close'}
          </OutlineButton>
          <Button disabled={isBusy || !isChanged || problems.length > 0} onClick={() => void draft.save()}>
            {running === 'save' ? 'Saving…' : `Save for ${name}`}
          </Button>
        </MwRow>
      </MwDialogFooter>
      {isAsking && <DiscardQuestion onKeep={() => setAsking(false)} onDiscard={onClose} />}
    </Dialog>
  )
}

type DiscardQuestionProps = { readonly onKeep: () => void; readonly onDiscard: () => void }

const DiscardQuestion = ({ onKeep, onDiscard }: DiscardQuestionProps) => (
  <QuestionDialog
    title="Discard routing changes?"
    description="Your saved routing will stay as it is."
    onClose={onKeep}
  >
    <OutlineButton onClick={onKeep}>Keep editing</OutlineButton>
    <Button variant="destructive" data-agent-confirm="Discard changes. This can't be undone." onClick={onDiscard}>
      Discard changes
    </Button>
  </QuestionDialog>
)

const styles = stylex.create({
  fields: {
    borderStyle: 'none',
    display: 'grid',
    gap: spaceTokens.size4,
    margin: 0,
    minWidth: 0,
    padding: 0,
  },
  instructions: { width: '100%' },
})
const { className: turning } = stylex.props(spinning)
