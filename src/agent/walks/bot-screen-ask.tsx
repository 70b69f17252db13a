import { useEffect, useState } from 'react'
import { Button, OutlineButton } from '#design/button/button.tsx'
import { announce } from '#kit/collections/announcer.ts'
import { isTextEntry } from '#kit/core/input/page.ts'
import { AlertDialogRoot } from '#kit/overlays/dialog/dialog-parts.tsx'
import {
  MwAlertDialogContent,
  MwAlertDialogDescription,
  MwAlertDialogFooter,
  MwAlertDialogHeader,
  MwAlertDialogTitle,
} from '#design/overlays/alert-dialog.tsx'
import { irreversible } from '../components/confirm-text.ts'
import { type ScreenAsk, screenAsks } from '../screen-tool/screen-stores.ts'
import { COMES_BETWEEN } from '#src/lib/steps.ts'
import { useStore } from '#src/lib/use-store.ts'

/**
 * Asks the person about a bot's change that only they may allow: the oldest first. No key answers that was meant for
 * something else: who is writing goes on, and for others the question has the focus, not one of its buttons.
 */
export function BotScreenAsk() {
  const [ask] = useStore(screenAsks)
  // Its words stay while the dialog closes.
  const [{ last, isWriting }, setLast] = useState(() => asNow(ask))
  if (ask && ask !== last) setLast(asNow(ask))
  const { bot, action, label, sentence } = last ?? {}
  const deed = action === 'press' ? 'press' : 'change'
  const title = `${bot} wants to ${deed} ${label ? `“${label}”` : 'something'}`
  useEffect(() => {
    // Screen readers read only what gets the focus.
    if (ask && isWriting) announce(`${title}. ${sentence}`)
  }, [ask, isWriting, title, sentence])
  return (
    <AlertDialogRoot open={ask !== undefined} modal={!isWriting} onOpenChange={isOpen => !isOpen && ask?.answer(false)}>
      <MwAlertDialogContent
        data-agent-hidden=""
        {...{ [COMES_BETWEEN]: '' }}
        initialFocus={isWriting ? 'none' : 'content'}
        render={<div data-slot="bot-screen-ask" />}
      >
        <MwAlertDialogHeader>
          <MwAlertDialogTitle>{title}</MwAlertDialogTitle>
          <MwAlertDialogDescription>{sentence}</MwAlertDialogDescription>
        </MwAlertDialogHeader>
        <MwAlertDialogFooter>
          <OutlineButton onClick={() => ask?.answer(false)}>Not now</OutlineButton>
          <Button data-agent-confirm={irreversible('Go ahead')} onClick={() => ask?.answer(true)}>
            Go ahead
          </Button>
        </MwAlertDialogFooter>
      </MwAlertDialogContent>
    </AlertDialogRoot>
  )
}

const asNow = (last: ScreenAsk | undefined) => ({ last, isWriting: isTextEntry(document.activeElement) })
