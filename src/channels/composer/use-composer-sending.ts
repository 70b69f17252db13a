import { useInsertionEffect, useRef, useState } from 'react'
import { defaultToaster } from '#kit/overlays/toast/toaster.ts'
import { failureMessage } from '#src/backend/backend.ts'
import { composerTexts } from '#src/conversation/composer/composer-texts.ts'
import type { Uploads } from '#src/conversation/composer/use-uploads.ts'
import { type ChosenGif, gifAttachment } from '#src/conversation/gifs/chosen-gif.ts'
import { getDraft, setDraft } from '#src/host/drafts/drafts.ts'
import { sendText } from '#src/host/drafts/sent-texts.ts'
import type { WrittenText } from '#src/host/drafts/use-text.ts'
import { useStore } from '#src/lib/use-store.ts'
import { valueStore } from '#src/lib/value-store.ts'
import type { ViewComposerProps } from '../message-view/view-composer.ts'
import {
  type ComposerCommand,
  isBotCommand,
  isClientCommand,
  parseComposerCommand,
  saysSomething,
} from './sent-text.ts'

export type Composed = {
  readonly view: ViewComposerProps
  readonly written: WrittenText
  readonly uploads: Uploads
  readonly gif: ChosenGif | undefined
  /** Takes the GIF away, unless another was chosen meanwhile. */
  readonly dropGif: (gif: ChosenGif) => void
  readonly isMuted: boolean
  /** Runs what the composer itself does. */
  readonly run: (command: ComposerCommand) => void
}

/** Sends what was composed, and puts it back when that fails. */
export function useComposerSending(composed: Composed) {
  const { view, written, uploads, gif, isMuted } = composed
  const { text } = written
  const { channelId: place = '' } = view
  /** As it is when an answer comes; nothing once the composer is gone. */
  const now = useRef<Composed>(undefined)
  useInsertionEffect(() => {
    now.current = composed
    return () => void (now.current = undefined)
  })
  /** The places in which something is being sent. */
  const [going] = useState(() => valueStore<ReadonlySet<string>>(new Set()))
  const isGoing = useStore(going).has(place)
  const isStartingBot = useRef(false)

  const isSending = view.sendPending || isGoing
  const hasExtras = uploads.ready.length > 0 || gif !== undefined
  const canSend = !isMuted && !uploads.uploading && !isSending && (saysSomething(text) || hasExtras)

  /** The text leaves the composer, wherever that is by now, unless it was changed since. */
  const clear = (queued?: string) => {
    if (view.channelId === undefined) written.write('')
    else if (queued !== undefined) sendText(place, text, undefined, queued)
    else if (getDraft(place) === text) setDraft(place, '')
  }

  const send = async (given = text, { isSay = false } = {}): Promise<void> => {
    const { onSend, sendCurrent, maxLength, activeReply } = view
    const words = given.trim()
    const isBusy = uploads.uploading || view.sendPending || going.get().has(place)
    if (!onSend || !sendCurrent() || isBusy || !(saysSomething(words) || (!isSay && hasExtras))) return
    if (words.length > maxLength) return void defaultToaster.error(composerTexts.tooLong(maxLength))
    const command = view.channelId === undefined ? undefined : parseComposerCommand(words)
    if (command && (command.kind === 'gif' ? !isMuted : uploads.ready.length === 0)) {
      if (!isSay) clear()
      return composed.run(command)
    }

    const files = isSay ? [] : uploads.ready.map(({ key, width, height }) => ({ key, width, height }))
    const sentGif = isSay ? undefined : gif
    // These take a while, and the user may write on meanwhile. Plain words leave as soon as the queue has them.
    const leavesAtOnce = !isSay && (hasExtras || isClientCommand(words))
    // Those that failed go with the message that they were meant for.
    const tray = isSay ? [] : uploads.pending.filter(({ state }) => state !== 'uploading').map(({ id }) => id)
    going.set(new Set([...going.get(), place]))
    const taken = leavesAtOnce ? written.take() : undefined
    try {
      const queued = await onSend(words, files, isSay ? undefined : activeReply?.id, sentGif && gifAttachment(sentGif))
      taken?.told()
      if (!sendCurrent()) return
      if (now.current?.view.channelId === view.channelId) now.current?.view.onSent()
      if (isSay) return
      if (!taken) clear(queued)
      if (activeReply && now.current?.view.activeReply?.id === activeReply.id) now.current.view.onCancelReply()
      tray.forEach(uploads.drop)
      if (sentGif) composed.dropGif(sentGif)
    } catch (error) {
      taken?.refused()
      if (!sendCurrent()) return
      defaultToaster.error(failureMessage(error, "Couldn't send.", 'send again'))
    } finally {
      going.set(new Set([...going.get()].filter(other => other !== place)))
    }
  }

  /** Gives whether a bot was started. */
  const startBot = async (command: string): Promise<boolean> => {
    const { onMeet, onBotStarted } = view
    const isFree = !isStartingBot.current && !isMuted && !uploads.uploading && uploads.ready.length === 0
    if (!onMeet || !isFree || !isBotCommand(command)) return false
    isStartingBot.current = true
    const taken = written.take()
    try {
      await onMeet(command)
      taken.told()
      onBotStarted?.()
      return true
    } catch (error) {
      taken.refused()
      defaultToaster.error(failureMessage(error, "Couldn't start the bot"))
      return false
    } finally {
      isStartingBot.current = false
    }
  }

  const submit = () => {
    const isBot = isBotCommand(text) && !uploads.uploading && !hasExtras
    return isBot ? startBot(text) : send()
  }
  return { canSend, isSending, send, startBot, submit }
}
