import { memoryRecords } from '#modules/memory/records.ts'
import type { Trigger } from '#modules/trigger/data.ts'
import { triggerRecords } from '#modules/trigger/records.ts'
import { toastFailure } from '#src/backend/backend.ts'
import { useNativeView } from '#src/backend/modules/native-view.ts'
import { settleCommand } from '#src/backend/modules/settle-command.ts'
import type { BotProfileCardProps } from '#src/bots/profile/bot-profile-card.tsx'
import type { Routine } from '#src/bots/profile/bot-routines.tsx'
import { useRecords } from '#src/records/records-binding.tsx'

type BotHabits = Pick<BotProfileCardProps, 'routines' | 'onRoutinePause' | 'onRoutineDelete' | 'memory' | 'onForget'>

const direct = { direct: true } as const

/** What a bot does every day, and what it remembers. Only who may edit it can make it forget. */
export function useBotHabits(botId: string, placeId: string, canEdit: boolean): BotHabits {
  const triggers = useRecords(triggerRecords).commands
  const memories = useRecords(memoryRecords).commands
  const all = useNativeView(triggerRecords, 'listForPlace', { placeId }).data ?? []
  const entries = useNativeView(memoryRecords, 'list', { placeId }).data

  const tell = (work: Promise<unknown>) => toastFailure(work.then(() => {}))
  const forget = (name: string) => settleCommand(memories.remove({ placeId, name }, direct))
  return {
    routines: all.filter(({ target }) => target?.id === botId).map(toRoutine),
    onRoutinePause: (id, paused) =>
      tell(paused ? settleCommand(triggers.pause({ id }, direct)) : settleCommand(triggers.turnOn({ id }, direct))),
    onRoutineDelete: id => tell(settleCommand(triggers.remove({ id }, direct))),
    memory: entries?.map(({ name, description }) => ({ id: name, text: description || name })),
    ...(canEdit && {
      onForget: name => {
        const names = name === undefined ? (entries ?? []).map(entry => entry.name) : [name]
        return tell(Promise.all(names.map(forget)))
      },
    }),
  }
}

const toRoutine = ({ id, what: text, repeat, nextAt, state }: Trigger): Routine => ({
  id,
  text,
  time: repeat?.time ?? '09:00',
  timeZone: repeat?.timeZone ?? 'UTC',
  ...(nextAt && { nextAt: Date.parse(nextAt) }),
  paused: state === 'paused' || state === 'stopped',
})
