import * as stylex from '@stylexjs/stylex'
import { type KeyboardEvent, memo, useState } from 'react'
import { Button } from '#design/button/button.tsx'
import { IconButton } from '#design/button/icon-button.tsx'
import { MwSwitchThumb, Switch } from '#design/choices/switch.tsx'
import { LabelledField, MwFieldset, MwFieldsetLegend } from '#design/fields/field.tsx'
import { Input } from '#design/fields/input.tsx'
import { Presence, PresenceItem } from '#design/motion/presence.tsx'
import { MwPopoverContent, MwPopoverTitle } from '#design/overlays/popover.tsx'
import { spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { Label } from '#design/type/label.tsx'
import { PopoverRoot } from '#kit/overlays/popover/popover-parts.tsx'
import { arriveAt } from '#src/host/arrival.ts'
import { textIn } from '#src/host/drafts/drafts.ts'
import { useText } from '#src/host/drafts/use-text.ts'
import { getRemembered, remember } from '#src/host/remembered.ts'
import { waitHere } from '#src/lib/wait-here.ts'
import {
  canRemoveAnswers,
  editAnswer,
  emptyPollForm,
  MAX_ANSWER_CHARS,
  MAX_QUESTION_CHARS,
  type Poll,
  pollForm,
  pollOf,
  pollText,
  removeAnswer,
} from './poll-form.ts'

type PollComposerProps = {
  /** Another one needs a new form. */
  readonly channelId: string
  readonly open: boolean
  readonly onOpenChange: (open: boolean) => void
  /** What was typed stays when it fails. */
  readonly onStart: (poll: Poll) => Promise<unknown> | void
}

/** Asks for a poll's question and answers, above the composer. */
export const PollComposer = memo(function PollComposer({ channelId, open, onOpenChange, onStart }: PollComposerProps) {
  const [anchor, setAnchor] = useState<HTMLElement | null>(null)
  const { text, write, take, isSent: isBusy } = useText(textIn(channelId, 'poll'))
  const manyKey = `poll:${channelId}:multi`
  const [form, setForm] = useState(() => pollForm(text, getRemembered(manyKey) !== ''))
  const poll = pollOf(form)
  const change = (next: typeof form) => {
    if (isBusy) return // it would be a draft again
    setForm(next)
    write(pollText(next))
    remember(manyKey, next.multi ? 'yes' : '')
  }

  const start = async () => {
    if (!poll || isBusy) return
    const taken = take()
    try {
      const starting = Promise.try(onStart, poll)
      arriveAt(starting.then(() => channelId))
      const { isHere } = await waitHere(starting)
      taken.told()
      setForm(emptyPollForm)
      remember(manyKey, '')
      if (isHere) onOpenChange(false)
    } catch {
      taken.refused() // whoever sends it has said so
    }
  }
  const startByEnter = (event: KeyboardEvent) => {
    if (event.key !== 'Enter' || event.nativeEvent.isComposing || !(event.target instanceof HTMLInputElement)) return
    event.preventDefault()
    void start()
  }

  return (
    <>
      <span ref={setAnchor} aria-hidden="true" {...stylex.props(styles.anchor)} />
      <PopoverRoot open={open} onOpenChange={onOpenChange}>
        <MwPopoverContent
          data-follow-ignore=""
          anchor={anchor}
          side="top"
          align="start"
          finalFocus="none"
          aria-label="Start a poll"
        >
          <div role="group" aria-label="New poll" onKeyDown={startByEnter} {...stylex.props(styles.form)}>
            <MwPopoverTitle>Start a poll</MwPopoverTitle>
            <LabelledField label="Question">
              <Input
                autoFocus
                name="question"
                placeholder="What should we watch?"
                maxLength={MAX_QUESTION_CHARS}
                value={form.question}
                readOnly={isBusy}
                onValueChange={question => change({ ...form, question })}
              />
            </LabelledField>
            <MwFieldset {...stylex.props(styles.answers)}>
              <MwFieldsetLegend>Answers</MwFieldsetLegend>
              <Presence initial={false}>
                {form.rows.map(({ key, text }, index) => (
                  <PresenceItem key={key} preset="nudge" {...stylex.props(styles.answer)}>
                    <Input
                      aria-label={`Answer ${index + 1}`}
                      placeholder={`Answer ${index + 1}`}
                      maxLength={MAX_ANSWER_CHARS}
                      value={text}
                      readOnly={isBusy}
                      onValueChange={next => change(editAnswer(form, key, next))}
                    />
                    {canRemoveAnswers(form) && (
                      <IconButton
                        icon="close"
                        iconSize="small"
                        tone="muted"
                        tabIndex={-1} // Tab leads to the next answer, and an empty one doesn't count
                        aria-label={`Remove answer ${index + 1}`}
                        onClick={() => change(removeAnswer(form, key))}
                      />
                    )}
                  </PresenceItem>
                ))}
              </Presence>
            </MwFieldset>
            <Label {...stylex.props(styles.choice)}>
              Let people pick more than one
              <Switch name="multi" checked={form.multi} onCheckedChange={multi => change({ ...form, multi })}>
                <MwSwitchThumb />
              </Switch>
            </Label>
            <Button disabled={!poll || isBusy} onClick={() => void start()}>
              {isBusy ? 'Starting…' : 'Start poll'}
            </Button>
          </div>
        </MwPopoverContent>
      </PopoverRoot>
    </>
  )
})

const styles = stylex.create({
  anchor: { position: 'absolute' }, // it takes no room among what stands beside it
  form: { display: 'grid', gap: spaceTokens.size4 },
  answers: { gap: spaceTokens.size2, position: 'relative' },
  answer: { alignItems: 'center', display: 'flex', gap: spaceTokens.size1 },
  choice: { alignItems: 'center', display: 'flex', gap: spaceTokens.size3, justifyContent: 'space-between' },
})
