import * as stylex from '@stylexjs/stylex'
import type { ReactNode } from 'react'
import { MwIcon } from '#design/icons/icon.tsx'
import {
  MwMenuItem,
  MwMenuRadioOption,
  MwMenuSeparator,
  MwMenuSubmenuContent,
  MwMenuSubmenuTrigger,
} from '#design/menus/menu.tsx'
import { Caption } from '#design/type/text.tsx'
import { MenuRadioGroup } from '#kit/menus/menu/choice-parts.tsx'
import { MenuSubmenuRoot } from '#kit/menus/menu/menu-parts.tsx'
import { accountRecords } from '#modules/account/records.ts'
import { currentProfileId, toastFailure } from '#src/backend/backend.ts'
import { useModulesConnection } from '#src/backend/modules/modules-live.tsx'
import { settleCommand } from '#src/backend/modules/settle-command.ts'
import { formatUntil } from '#src/lib/time/format-time.ts'
import { openSettings } from '#src/navigation/settings-location.ts'
import { useRecords } from '#src/records/records-binding.tsx'
import { markPlaceRead } from './mark-place-read.ts'
import { useMarkRead } from './use-mark-read.ts'
import type { NotifyLevel, NotifyPrefs } from './use-notify-prefs.ts'

export const notifyLevels = [
  { value: 'all', label: 'All messages' },
  { value: 'mentions', label: 'Only @mentions' },
  { value: 'none', label: 'Nothing' },
] as const satisfies readonly { readonly value: NotifyLevel; readonly label: string }[]

/** Null mutes until it is taken back. */
export const muteChoices = [
  { label: 'Mute for 15 minutes', muteMinutes: 15 },
  { label: 'Mute for 1 hour', muteMinutes: 60 },
  { label: 'Mute for 8 hours', muteMinutes: 480 },
  { label: 'Mute for 24 hours', muteMinutes: 1440 },
  { label: 'Mute until I turn it back on', muteMinutes: null },
] as const

/** A mute without an end is stored with one that nobody waits for. */
const FOREVER_MS = 365 * 24 * 60 * 60 * 1000

/** Such as "until Friday, 14:05". */
export const muteEnd = (mutedUntil: number): string =>
  mutedUntil - Date.now() > FOREVER_MS ? 'until you turn it back on' : `until ${formatUntil(mutedUntil)}`

type NotificationMenuProps = {
  /** The server, channel, thread or direct chat. */
  readonly id: string
  /** What it is called in "Unmute server". */
  readonly what: 'server' | 'channel' | 'conversation'
  readonly prefs: NotifyPrefs
  /** A channel's server. */
  readonly parent?: string
  /** What can be marked read: a server's id, or `dm:<id>`. */
  readonly room?: string
}

/** What a place's menu offers about its notifications. */
export function NotificationMenu({ id, what, prefs, parent, room }: NotificationMenuProps) {
  const { client } = useModulesConnection()
  const { commands: account } = useRecords(accountRecords)
  const markRead = useMarkRead()
  const tell = (work: Promise<unknown>) => void toastFailure(work, "That didn't go through.")
  const change = (changed: { readonly level: NotifyLevel } | { readonly muteMinutes: number | null }) => {
    const input = { id: currentProfileId() ?? '', target: id, ...changed }
    tell(settleCommand(account.setNotifyPref(input, { direct: true })))
  }
  return (
    <NotificationMenuItems
      what={what}
      mutedUntil={prefs.muted(id) ? prefs.until(id) : undefined}
      level={prefs.level(id, parent)}
      onMarkRead={
        room === undefined
          ? undefined
          : () => tell(markPlaceRead(client, placeId => markRead(placeId, undefined, { direct: true }), room))
      }
      onMute={muteMinutes => change({ muteMinutes })}
      onLevel={level => change({ level })}
      onSeeAll={() => openSettings('notifications', 'notify-changes')}
    />
  )
}

type NotificationMenuItemsProps = {
  readonly what: string
  /** Only while it is muted, in milliseconds. */
  readonly mutedUntil?: number
  readonly level?: NotifyLevel
  readonly onMarkRead?: () => void
  /** 0 ends a mute. */
  readonly onMute: (minutes: number | null) => void
  readonly onLevel: (level: NotifyLevel) => void
  readonly onSeeAll?: () => void
}

export function NotificationMenuItems(props: NotificationMenuItemsProps) {
  const { what, mutedUntil, level, onMarkRead, onMute, onLevel, onSeeAll } = props
  const shownLevel = notifyLevels.find(({ value }) => value === (level ?? 'all'))
  const choose = (value: unknown) => {
    const chosen = notifyLevels.find(known => known.value === value)
    if (chosen) onLevel(chosen.value)
  }
  return (
    <>
      <MenuSubmenuRoot>
        <MwMenuSubmenuTrigger>
          <MwIcon name="bell" />
          Notifications
          <Note>{mutedUntil === undefined ? shownLevel?.label : 'Muted'}</Note>
        </MwMenuSubmenuTrigger>
        <MwMenuSubmenuContent>
          {level && (
            <>
              <MenuRadioGroup value={level} onValueChange={choose} aria-label="Notifications">
                {notifyLevels.map(({ value, label }) => (
                  <MwMenuRadioOption key={value} value={value}>
                    {label}
                  </MwMenuRadioOption>
                ))}
              </MenuRadioGroup>
              <MwMenuSeparator />
            </>
          )}
          {mutedUntil === undefined ? (
            muteChoices.map(({ label, muteMinutes }) => (
              <MwMenuItem key={label} onSelect={() => onMute(muteMinutes)}>
                {label}
              </MwMenuItem>
            ))
          ) : (
            <MwMenuItem onSelect={() => onMute(0)}>
              Unmute {what}
              <Note>Muted {muteEnd(mutedUntil)}</Note>
            </MwMenuItem>
          )}
          {onSeeAll && (
            <>
              <MwMenuSeparator />
              <MwMenuItem onSelect={onSeeAll}>See everything you changed</MwMenuItem>
            </>
          )}
        </MwMenuSubmenuContent>
      </MenuSubmenuRoot>
      {onMarkRead && (
        <MwMenuItem onSelect={onMarkRead}>
          <MwIcon name="check" />
          Mark as read
        </MwMenuItem>
      )}
    </>
  )
}

/** At the end of an item. */
const Note = ({ children }: { readonly children: ReactNode }) => (
  <Caption {...stylex.props(styles.note)}>{children}</Caption>
)

const styles = stylex.create({ note: { marginInlineStart: 'auto', paddingInlineStart: '0.75rem' } })
