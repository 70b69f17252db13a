import { useMemo } from 'react'
import { consequenceOf } from '#core/contract.ts'
import type { ModuleClient } from '#frontend/live/module-client.ts'
import { defaultToaster } from '#kit/overlays/toast/toaster.ts'
import type { ChatPlaceId } from '#modules/fields.ts'
import { messageRecords } from '#modules/message/records.ts'
import { callContract, message, toastFailure } from '#src/backend/backend.ts'
import { useModulesConnection } from '#src/backend/modules/modules-live.tsx'
import { directChatLook, directChatName } from '#src/places/directory/direct-chat-look.ts'
import { resultOf } from '#src/backend/modules/settle-command.ts'
import { useAllChannels } from '#src/places/directory/use-all-channels.ts'
import { useDirectChats } from '#src/places/directory/use-direct-chats.ts'
import { ForwardPicker } from '#src/places/finder/forward-picker.tsx'
import { onceAgreed } from '#src/lib/asked-first.ts'
import { createKeyed, KEPT_MS } from '#src/lib/kept-keys.ts'
import type { Records } from '#src/records/create-records.ts'
import { useRecords } from '#src/records/records-binding.tsx'

type MessageCommands = Records<typeof messageRecords.contract, typeof messageRecords.spec>['commands']

/** Says a message again in another place. One without words says whose it was. */
export const forwardMessage = (
  client: ModuleClient,
  send: MessageCommands['send'],
  messageId: string,
  placeId: ChatPlaceId,
): Promise<void> =>
  // A bot's step waits for the question only if it comes at once, before anything is read.
  onceAgreed(consequenceOf(message.commands.send), async () => {
    const { text, authorName, attachments, gif } = await callContract(client, message, 'get', { id: messageId })
    const words = text || (authorName && `Forwarded from ${authorName}`)
    const files = attachments.length > 0 && { attachments }
    await resultOf(send({ placeId, text: words, ...files, ...(gif && { gif }) }, { direct: true }).result)
  })

const keyed = createKeyed(undefined, undefined, KEPT_MS)

type ForwardMessageDialogProps = { readonly messageId: string; readonly onClose: () => void }

/** Asks where a message should go, and brings it there. */
export function ForwardMessageDialog({ messageId, onClose }: ForwardMessageDialogProps) {
  const { client } = useModulesConnection()
  const { send } = useRecords(messageRecords).commands
  const chats = useDirectChats().data
  const channels = useAllChannels().data
  const dms = useMemo(
    () => chats?.map(chat => ({ id: chat.id, member: directChatLook(chat), label: directChatName(chat) })) ?? [],
    [chats],
  )
  const texts = useMemo(
    () =>
      (channels ?? [])
        .filter(({ type }) => type === 'text')
        .map(({ _id, name, server_name, mark }) => ({ id: _id, name, server: server_name, mark })),
    [channels],
  )
  const forward = async (id: string, label: string) => {
    const placeId: ChatPlaceId = `${dms.some(chat => chat.id === id) ? 'dm' : 'channel'}:${id}`
    const again = (clientKey: string) =>
      forwardMessage(client, (said, options) => send({ ...said, clientKey }, options), messageId, placeId)
    const forwarded = keyed(placeId, again, { sent: messageId })
    await toastFailure(forwarded.then(() => defaultToaster(`Forwarded to ${label}`)))
  }
  return <ForwardPicker dms={dms} channels={texts} onPick={(id, label) => void forward(id, label)} onClose={onClose} />
}
