import { QuietButton, SmallButton } from '#design/button/button.tsx'
import {
  MwSettingRowControl,
  MwSettingRowDescription,
  MwSettingRowLabel,
  SettingRow,
} from '#design/fields/setting-row.tsx'
import { MwMenuContent, MwMenuItem } from '#design/menus/menu.tsx'
import { MenuTrigger } from '#kit/menus/menu/menu-parts.tsx'
import { MenuRoot } from '#kit/menus/menu/menu-root.tsx'
import { SettingsGroup } from '#src/forms/setting-rows/settings-group.tsx'
import { formatLongDate } from '#src/lib/time/format-time.ts'
import type { SeatCounts } from './seat-counts.ts'

type Named = { readonly id: string; readonly name: string }

/** How the person who looks stands. Times are milliseconds. */
export type OwnSeat = {
  readonly seat: boolean
  readonly askedAt?: number
  readonly answer?: { readonly ok: boolean; readonly at: number }
}

type SeatsSettingProps = {
  readonly seats: SeatCounts
  readonly own?: OwnSeat
  readonly requests?: readonly (Named & { readonly at: number })[]
  /** Who can be given a seat. */
  readonly members?: readonly Named[]
  readonly onAsk: () => void
  readonly onApprove: (memberId: string, name: string) => unknown
  readonly onDecline: (memberId: string) => void
}

/** The seats of a business server. */
export function SeatsSetting({ seats, own, requests = [], members = [], ...on }: SeatsSettingProps) {
  const { held, paid, chatOnly, chatOnlyCap } = seats
  return (
    <SettingsGroup id="server-seats" title="Seats">
      <SettingRow>
        <MwSettingRowLabel>
          {held} of {paid} {paid === 1 ? 'seat' : 'seats'} given
        </MwSettingRowLabel>
        <MwSettingRowDescription>
          {chatOnly} of {chatOnlyCap} chat-only places used. Each seat makes room for 5. Bots don't need one.
        </MwSettingRowDescription>
        {members.length > 0 && (
          <MwSettingRowControl short kind="action">
            <MenuRoot>
              <MenuTrigger render={<SmallButton />}>Give a seat</MenuTrigger>
              <MwMenuContent align="end">
                {members.map(({ id, name }) => (
                  <MwMenuItem key={id} onSelect={() => on.onApprove(id, name)}>
                    {name}
                  </MwMenuItem>
                ))}
              </MwMenuContent>
            </MenuRoot>
          </MwSettingRowControl>
        )}
      </SettingRow>
      {own && (
        <SettingRow>
          <MwSettingRowLabel>Your seat</MwSettingRowLabel>
          <MwSettingRowDescription>{ownWords(own)}</MwSettingRowDescription>
          {!own.seat && own.askedAt === undefined && (
            <MwSettingRowControl short kind="action">
              <SmallButton onClick={on.onAsk}>Ask for a seat</SmallButton>
            </MwSettingRowControl>
          )}
        </SettingRow>
      )}
      {requests.map(({ id, name, at }) => (
        <SettingRow key={id}>
          <MwSettingRowLabel>{name} asked for a seat</MwSettingRowLabel>
          <MwSettingRowDescription>On {formatLongDate(at)}</MwSettingRowDescription>
          <MwSettingRowControl short kind="action">
            <QuietButton
              data-agent-confirm={`Turns down ${name}’s request for a seat`}
              onClick={() => on.onDecline(id)}
            >
              Turn down
            </QuietButton>
            <SmallButton onClick={() => on.onApprove(id, name)}>Give seat</SmallButton>
          </MwSettingRowControl>
        </SettingRow>
      ))}
    </SettingsGroup>
  )
}

function ownWords({ seat, askedAt, answer }: OwnSeat): string {
  if (seat) return 'You have a seat: you can ask bots, build and publish here.'
  if (askedAt !== undefined) return `You asked for a seat on ${formatLongDate(askedAt)}. A billing admin will answer.`
  if (answer && !answer.ok)
    return `Your request for a seat was turned down on ${formatLongDate(answer.at)}. You can ask again.`
  return "You're chat-only: you can read, chat and join voice. Ask for a seat to use bots and build."
}

type MemberSeatSettingProps = {
  readonly name: string
  readonly seat: boolean
  readonly onGive: () => unknown
  readonly onTake: () => unknown
}

/** One member's seat. */
export const MemberSeatSetting = ({ name, seat, onGive, onTake }: MemberSeatSettingProps) => (
  <SettingsGroup title="Seat">
    <SettingRow>
      <MwSettingRowLabel>{seat ? 'Has a seat' : 'Chat-only'}</MwSettingRowLabel>
      <MwSettingRowDescription>
        {seat
          ? `${name} can ask bots, build and publish. Taking the seat back ends it now; the bill drops at the next invoice.`
          : `${name} can read, chat and join voice.`}
      </MwSettingRowDescription>
      <MwSettingRowControl short kind="action">
        {seat ? (
          <QuietButton data-agent-confirm={`Takes ${name}'s seat back`} onClick={onTake}>
            Take back
          </QuietButton>
        ) : (
          <SmallButton onClick={onGive}>Give seat</SmallButton>
        )}
      </MwSettingRowControl>
    </SettingRow>
  </SettingsGroup>
)
