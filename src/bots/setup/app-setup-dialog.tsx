import { useEffect, useState } from 'react'
import { randomId } from '#core/random-id.ts'
import { OpenDialog } from '#design/overlays/dialog.tsx'
import type { Bot } from '#modules/bot/data.ts'
import { toastFailure } from '#src/backend/failure-message.ts'
import { useModulesConnection } from '#src/backend/modules/modules-live.tsx'
import { useTellSession } from '#src/conversation/news/use-tell-session.ts'
import { afterLastWords } from '#src/conversation/session/send-as-own.ts'
import { botSetupSessionPort } from '#src/conversation/session/session-ports.ts'
import { useSession } from '#src/conversation/session/use-session.ts'
import { MINE, textIn, type TextPlace } from '#src/host/drafts/drafts.ts'
import { useText } from '#src/host/drafts/use-text.ts'
import { useNavigateTo } from '#src/navigation/navigation.ts'
import { toPlaceId } from '#src/places/directory/place-id.ts'
import { BotDraftCard } from './bot-draft-card.tsx'
import { draftValuesOf } from './draft-values.ts'
import { goToBot, type SetupServer } from './go-to-bot.ts'
import { type EditedBot, editedValues } from './made-bot.ts'
import { SetupChat } from './setup-chat.tsx'
import { useMadeBot } from './use-made-bot.ts'

type AppSetupDialogProps = {
  readonly meId: string
  readonly server: SetupServer | undefined
  /** The channel for which the bot is made, or `dm:<id>`. */
  readonly from: string
  readonly bot?: EditedBot
  /** A new one is there. */
  readonly onMade?: () => void
  readonly onClose: () => void
}

/** A pause in typing this long ends a sentence. */
const RESTING_MS = 2000
const CHAT = '[data-slot="bot-setup-chat"]'

/** Makes a bot of what a person says, or changes one; then shows what it became, and leads to it. */
export function AppSetupDialog({ meId, server, from, bot: edited, onMade, onClose }: AppSetupDialogProps) {
  const [id] = useState(randomId)
  const { client } = useModulesConnection()
  const navigate = useNavigateTo()
  const port = botSetupSessionPort({
    id,
    ...(from && { placeId: toPlaceId(from) }),
    ...(edited && { editing: editingOf(edited) }),
  })
  const session = useSession(port, meId)
  const { items, send } = session
  useTellSession(session, meId, 'Setup')
  const { bot, isBusy, remember } = useMadeBot(items, edited)
  const textPlace = textIn(MINE, `bot-setup:${edited?.id ?? from}`)
  const isWriting = useIsWriting(textPlace)
  const channelName = (channelId: string) => {
    const name = server?.channels.find(({ _id }) => _id === channelId)?.name
    return name && `#${name}`
  }
  const fromName = channelName(from)

  const stop = () => void afterLastWords(port, port.stop).catch(() => {}) // it ends by itself
  const close = () => {
    if (isBusy) stop()
    onClose()
  }
  const complete = async (made: Bot) => {
    if (!edited) onMade?.()
    onClose()
    await toastFailure(goToBot({ client, bot: made, isNew: !edited, server, from, navigate }))
  }
  const say = async (text: string) => {
    await remember()
    await send(text, randomId(), [])
  }
  const title = edited ? `Change ${edited.name}` : 'Set up a bot'
  const description = edited
    ? `Say what to change about ${edited.name}.`
    : "Say what the bot should do. It's made and added to your server."

  // What is being written would go on in the channel to which the bot leads.
  const shown = isWriting ? undefined : bot

  return (
    <OpenDialog
      onClose={close}
      flush={!shown}
      showCloseButton={shown !== undefined}
      initialFocus={`${CHAT} [contenteditable="true"], ${CHAT} textarea`}
      {...(!shown && { 'aria-label': title, 'aria-description': description })}
    >
      {shown ? (
        <BotDraftCard
          key={`${shown.id}:${shown.updatedAt}`}
          target={draftValuesOf(shown)}
          edited={edited && { name: edited.name, values: editedValues(edited) }}
          seed={shown.id}
          place={channelName(shown.placeId.replace('channel:', '')) ?? fromName}
          onComplete={() => void complete(shown)}
          onCancel={close}
        />
      ) : (
        <SetupChat
          textPlace={textPlace}
          title={title}
          isChange={edited !== undefined}
          place={fromName ?? 'this channel'}
          items={items}
          isBusy={isBusy}
          onSay={say}
          onStop={stop}
          onClose={close}
          onFollow={path => {
            close()
            navigate(path)
          }}
        />
      )}
    </OpenDialog>
  )
}

function useIsWriting(place: TextPlace): boolean {
  const { text } = useText(place)
  const [rested, setRested] = useState(text)
  useEffect(() => {
    const timer = setTimeout(() => setRested(text), RESTING_MS)
    return () => clearTimeout(timer)
  }, [text])
  return text !== '' && text !== rested
}

const editingOf = ({ id, name, prompt: job, personality, face }: EditedBot) => ({
  id,
  name,
  ...(job && { job }),
  ...(personality && { personality }),
  ...(face && { face }),
})
