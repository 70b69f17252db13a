import { useState } from 'react'
import { AlertDialogRoot } from '#kit/overlays/dialog/dialog-parts.tsx'
import { Button } from '#design/button/button.tsx'
import {
  MwAlertDialogContent,
  MwAlertDialogDescription,
  MwAlertDialogFooter,
  MwAlertDialogHeader,
  MwAlertDialogTitle,
} from '#design/overlays/alert-dialog.tsx'
import { irreversible } from '../components/confirm-text.ts'
import { screenAsks } from '../screen-tool/screen-stores.ts'
import { useStore } from '#src/lib/use-store.ts'

/** Asks the person about a bot's change that only they may allow: the oldest first. */
export function BotScreenAsk() {
  const [ask] = useStore(screenAsks)
  // Its words stay while the dialog closes.
  const [last, setLast] = useState(ask)
  if (ask && ask !== last) setLast(ask)
  const { bot, action, label, sentence } = last ?? {}
  const deed = action === 'press' ? 'press' : 'change'
  return (
    <AlertDialogRoot open={ask !== undefined} onOpenChange={isOpen => !isOpen && ask?.answer(false)}>
      <MwAlertDialogContent data-agent-hidden="">
        <MwAlertDialogHeader data-slot="bot-screen-ask">
          <MwAlertDialogTitle>{`${bot} wants to ${deed} ${label ? `“${label}”` : 'something'}`}</MwAlertDialogTitle>
          <MwAlertDialogDescription>{sentence}</MwAlertDialogDescription>
        </MwAlertDialogHeader>
        <MwAlertDialogFooter>
          <Button variant="outline" onClick={() => ask?.answer(false)}>
            Not now
          </Button>
          <Button data-agent-confirm={irreversible('Go ahead')} onClick={() => ask?.answer(true)}>
            Go ahead
          </Button>
        </MwAlertDialogFooter>
      </MwAlertDialogContent>
    </AlertDialogRoot>
  )
}
