import { SettingsGroup } from '#src/forms/setting-rows/settings-group.tsx'
import { InviteLinksSetting } from './invite-links-setting.tsx'
import { PauseJoinsSetting } from './pause-joins-setting.tsx'
import { type MemberListRow, type MemberListWays, ServerMemberList } from './server-member-list.tsx'
import { ServerMembersSetting } from './server-members-setting.tsx'

const nothing = () => {}
const END = new Date(2026, 11, 24, 18).getTime()

export const ways: MemberListWays = {
  onOpen: nothing,
  onMessage: nothing,
  onRole: nothing,
  onTimeout: nothing,
  onRemove: nothing,
  onBan: nothing,
  onReport: nothing,
  onResetCode: nothing,
  onUnban: nothing,
  onPauseBot: nothing,
  onRemoveBot: nothing,
}

export const person = (id: string, name: string, own: Partial<MemberListRow> = {}): MemberListRow => ({
  id,
  member: { name },
  role: 'member',
  roles: [],
  timeout: null,
  guest: false,
  ...own,
})

const members = [
  person('mara', 'Mara', { role: 'owner' }),
  person('jonas', 'Jonas', { role: 'admin', roles: ['admin'] }),
  person('lucia', 'Lucia', { roles: ['moderator'] }),
  person('tom', 'Tom', { timeout: Number.MAX_SAFE_INTEGER }),
]

export const examples = {
  'the people of a server': (
    <ServerMembersSetting
      onInvite={nothing}
      invites={
        <>
          <SettingsGroup title="Joins">
            <PauseJoinsSetting onPause={nothing} />
          </SettingsGroup>
          <InviteLinksSetting
            invites={[
              { code: 'K7P2QX', by: 'mara', expiresAt: END, uses: 3, maxUses: 10 },
              { code: 'W3RT9A', by: 'lucia', uses: 0 },
            ]}
            onRevoke={nothing}
          />
        </>
      }
    >
      <ServerMemberList
        {...ways}
        owner
        meId="mara"
        can={() => true}
        members={members}
        bots={[
          { id: 'b1', member: { name: 'Scout', bot: true }, job: 'Answers questions', paused: false, canManage: true },
          { id: 'b2', member: { name: 'Gull', bot: true }, job: 'Sorts mail', paused: true, canManage: false },
        ]}
        bans={[{ id: 'x', name: 'free_phones', reason: 'Adverts' }]}
      />
    </ServerMembersSetting>
  ),
  'no links, and joins that stay paused': (
    <>
      <SettingsGroup title="Joins">
        <PauseJoinsSetting pausedUntil={Number.MAX_SAFE_INTEGER} onPause={nothing} />
      </SettingsGroup>
      <InviteLinksSetting invites={[]} onRevoke={nothing} />
    </>
  ),
}
