import type { z } from '#core/zod.ts'
import { account } from '#modules/account/contract.ts'
import type { NotifyPref, NotifyPrefsSummary } from '#modules/account/data.ts'
import type { Change } from '../server/change.ts'
import { Refusal } from '../server/endpoint.ts'
import { FOREVER, timeAfter } from '../server/fields.ts'
import type { Store } from '../server/store.ts'

type Level = NotifyPref['level']
/** A target that is only muted has no level of its own, but that of its server. */
type StoredPref = Omit<NotifyPref, 'level'> & { readonly level?: Level }

/** What a person chose for servers, channels and direct chats, by the target's bare id. */
export const notifyPrefs = (store: Store, userId: string) => store.table<StoredPref>(`notifyPrefs ${userId}`)

const mutedUntil = ({ mutedForever, mutedUntil: end }: StoredPref): string | undefined =>
  mutedForever ? FOREVER : end && end > new Date().toISOString() ? end : undefined

export function notifyPrefsSummary(store: Store, userId: string): z.output<typeof NotifyPrefsSummary> {
  const prefs = [...notifyPrefs(store, userId).values()]
  const muted = prefs.map(pref => [pref.target, mutedUntil(pref)] as const)
  const levels = prefs.map(({ target, level }) => [target, level] as const)
  return {
    muted: Object.fromEntries(muted.filter((entry): entry is [string, string] => entry[1] !== undefined)),
    levels: Object.fromEntries(levels.filter((entry): entry is [string, Level] => entry[1] !== undefined)),
    prefs: prefs.map(pref => ({ ...pref, level: pref.level ?? 'all' })),
  }
}

type Choice = {
  readonly userId: string
  /** With or without its kind in front. */
  readonly target: string
  readonly level?: Level | undefined
  /** 0 lifts a mute, null mutes with no end. */
  readonly muteMinutes?: number | null | undefined
}

export function setNotifyPref({ store, now, publish }: Change, choice: Choice): NotifyPref {
  const { userId, level, muteMinutes } = choice
  const target = choice.target.replace(/^(channel|dm|server):/, '')
  // The summary is a map by target, in which such names can't stand.
  if (/^(?:__proto__|constructor|prototype)$/.test(target))
    throw new Refusal(400, 'INVALID_INPUT', 'There is nothing of this name')
  const known = notifyPrefs(store, userId).get(target)
  const mute =
    muteMinutes === undefined
      ? { mutedForever: known?.mutedForever ?? false, mutedUntil: known?.mutedUntil }
      : {
          mutedForever: muteMinutes === null,
          mutedUntil: muteMinutes ? timeAfter(now, muteMinutes * 60_000) : undefined,
        }
  const pref = { userId, target, level: level ?? known?.level, ...mute, updatedAt: now }
  notifyPrefs(store, userId).put(target, pref)
  const shown = { ...pref, level: pref.level ?? 'all' }
  publish(account, 'notifyPrefUpdated', shown)
  return shown
}

/** What the first target notifies about that has a level. A muted one among them silences all. */
export function notifyLevel(
  store: Store,
  userId: string,
  targets: readonly string[],
): { level: Level; muted: boolean } {
  const known = targets.flatMap(target => notifyPrefs(store, userId).get(target) ?? [])
  return {
    level: known.find(pref => pref.level)?.level ?? 'all',
    muted: known.some(pref => mutedUntil(pref) !== undefined),
  }
}
