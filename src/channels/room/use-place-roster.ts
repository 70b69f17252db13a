import { useEffect, useMemo, useRef, useSyncExternalStore } from 'react'
import { isRecord } from '#core/json-schema.ts'
import { botRecords } from '#modules/bot/records.ts'
import { presenceRecords } from '#modules/presence/records.ts'
import { voiceRecords } from '#modules/voice/records.ts'
import { deadlineStore, serverPlaceId, useNow } from '#src/backend/backend.ts'
import { useNativeView } from '#src/backend/modules/native-view.ts'
import { setBotAvatarSeeds } from '#src/people/avatars/bot-avatar-seeds.ts'
import { type ChatNativeBot, toChatNativeBot } from '#src/places/directory/chat-bot.ts'
import { useTopicNews } from '#src/places/directory/use-topic-news.ts'
import { type VoiceRoomEntry, voiceRoomsOf } from '#src/places/directory/voice-rooms.ts'

const VOICE_CHECK_MS = 15_000

/** Who is around: online, typing and in calls, and which bots are known. Without a room only the latter. */
export function usePlaceRoster(room: string | undefined, placeId: string | undefined, userId: string | undefined) {
  const isDm = room?.startsWith('dm:') ?? false
  const scopeId = room !== undefined && !isDm ? serverPlaceId(room) : room
  const around = useNativeView(presenceRecords, 'snapshot', scopeId === undefined ? undefined : { scopeId }).data
    ?.online
  const online = useMemo(() => around?.map(person => person.userId) ?? [], [around])
  return {
    online,
    typing: useTyping(placeId, userId),
    voice: useVoiceRooms(isDm ? undefined : scopeId),
    ...useKnownBots(isDm ? undefined : room, placeId, userId),
  }
}

/** The names of the others who are writing now. */
function useTyping(placeId: string | undefined, userId: string | undefined): readonly string[] {
  const input = placeId === undefined ? undefined : { scopeId: placeId }
  const typing = useNativeView(presenceRecords, 'snapshot', input).data?.typing
  const typers = useMemo(
    () =>
      (typing ?? [])
        .filter(typer => typer.userId !== userId)
        .map(({ name, expiresAt }) => ({ name, until: Date.parse(expiresAt) })),
    [typing, userId],
  )
  const ends = useMemo(() => deadlineStore(typers), [typers])
  const ended = useSyncExternalStore(ends.subscribe, ends.read)
  return useMemo(() => typers.filter(({ until }) => until > ended).map(({ name }) => name), [typers, ended])
}

export type VoiceRooms = ReadonlyMap<string, readonly VoiceRoomEntry[]>

function useVoiceRooms(scopeId: string | undefined): VoiceRooms {
  const roster = useNativeView(voiceRecords, 'roster', scopeId === undefined ? undefined : { scopeId }).data
  const rooms = useMemo(() => voiceRoomsOf(roster), [roster])
  const now = useNow(VOICE_CHECK_MS, rooms.size > 0)
  return useMemo(() => new Map(Array.from(rooms, ([id, people]) => [id, stillThere(people, now)])), [rooms, now])
}

/** Leaves out people, and shared screens, that haven't been heard of for too long. */
const stillThere = (people: readonly VoiceRoomEntry[], now: number) =>
  people
    .filter(({ until }) => until > now)
    .map(person => (person.live && (person.liveUntil ?? 0) <= now ? { ...person, live: false } : person))

function useKnownBots(serverId: string | undefined, placeId: string | undefined, userId: string | undefined) {
  const inPlace = useNativeView(botRecords, 'listInPlace', placeId === undefined ? undefined : { placeId, limit: 100 })
  const own = useNativeView(botRecords, 'list', { limit: 100 })
  // A bot's own events reach its maker only.
  useTopicNews(serverId === undefined ? [] : [`servers:${serverId}:members`], ['joined', 'left', 'removed'], () => {
    inPlace.hearNews()
    own.hearNews()
  })
  const chatTopics = placeId?.startsWith('dm:') ? [placeId.replace('dm:', 'direct-chats:')] : []
  const members = useRef<string>(undefined)
  useTopicNews(chatTopics, ['changed'], payload => {
    // Bots come and go with their makers. Each message changes the chat, too.
    const now = isRecord(payload) ? JSON.stringify(payload.members) : undefined
    if (now !== members.current) inPlace.hearNews()
    members.current = now
  })
  // It may be a bot that has a new job, or is new here.
  useTopicNews(userId === undefined ? [] : [`accounts:${userId}`], ['acquaintanceChanged'], inPlace.hearNews)
  const botIdentities = useMemo((): readonly ChatNativeBot[] => {
    const found = [...(inPlace.data?.items ?? []), ...(own.data?.items ?? [])]
    return [...new Map(found.map(bot => [bot.id, toChatNativeBot(bot, userId)])).values()]
  }, [inPlace.data, own.data, userId])
  useEffect(() => {
    setBotAvatarSeeds(botIdentities.flatMap(({ id, face }) => (face ? [[id, face] as const] : [])))
  }, [botIdentities])
  const bots = useMemo(
    () => botIdentities.filter(({ id }) => inPlace.data?.items.some(bot => bot.id === id)),
    [botIdentities, inPlace.data],
  )
  const isAnswered = [inPlace, own].some(({ data, error }) => data ?? error)
  return {
    botIdentities,
    /** Those in the place. */
    bots,
    areBotsKnown: placeId === undefined || isAnswered,
    /** Which bots are in the place, and not only that nobody can tell now. */
    isBotListKnown: inPlace.data !== undefined,
    botsError: inPlace.error ?? own.error,
  }
}
