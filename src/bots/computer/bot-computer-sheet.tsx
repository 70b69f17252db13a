import { type ReactNode, useEffect, useEffectEvent } from 'react'
import { botRecords } from '#modules/bot/records.ts'
import { useSignedOut } from '#src/backend/backend.ts'
import { useRecordsView } from '#src/records/records-binding.tsx'
import { BotComputerView } from './bot-computer-view.tsx'
import { useComputerFiles } from './use-computer-files.ts'

type BotComputerSheetProps = {
  /** The bot's. */
  readonly id: string
  /** The viewer's. */
  readonly userId: string
  readonly onClose: () => void
  /** The viewer's chat with the bot. */
  readonly chat?: ReactNode
}

/** Lets somebody look into the computer that a bot works on. */
export const BotComputerSheet = (props: BotComputerSheetProps) => (
  <OpenComputer key={`${props.userId} ${props.id}`} {...props} />
)

const NONE: readonly never[] = []

function OpenComputer({ id, onClose, chat }: BotComputerSheetProps) {
  const { data: bot, error } = useRecordsView(botRecords, 'get', { id })
  const isSignedOut = useSignedOut()
  const isGone = isSignedOut || (error !== undefined && !bot)
  const files = useComputerFiles(bot && (bot.placeId || id))
  const close = useEffectEvent(onClose)
  useEffect(() => {
    if (isGone) close()
  }, [isGone])

  if (isGone) return null
  return (
    <BotComputerView
      name={bot?.name ?? ''}
      working={false}
      steps={bot && NONE}
      previews={NONE}
      files={files.files}
      onLoadFiles={() => void files.load()}
      onRead={path => files.read(path)}
      onDownload={path => void files.download(path)}
      onClose={onClose}
      chat={chat}
    />
  )
}
