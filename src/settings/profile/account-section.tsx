import { useEffect, useState } from 'react'
import { SmallButton } from '#design/button/button.tsx'
import { Item, MwItemActions, MwItemContent, MwItemDescription, MwItemTitle } from '#design/items/item.tsx'
import { MwStack } from '#design/layout/stacks.tsx'
import { accountRecords } from '#modules/account/records.ts'
import { currentProfileId, isGuestEmail, signOut } from '#src/backend/backend.ts'
import { FormError, FormHint } from '#src/forms/form-notes.tsx'
import { SettingsGroup } from '#src/forms/setting-rows/settings-group.tsx'
import { SettingsActionRow } from '#src/forms/setting-rows/settings-rows.tsx'
import { useBusy } from '#src/forms/use-busy.ts'
import { getHost } from '#src/host/host.ts'
import { cutText } from '#src/lib/cut-text.ts'
import type { AvatarMember } from '#src/people/avatars/avatar-member.ts'
import { MemberAvatar } from '#src/people/avatars/member-avatar.tsx'
import { useRecordsView } from '#src/records/records-binding.tsx'
import { DeleteAccountFlow } from './delete-account-flow.tsx'

const NO_SIGN_OUT = "Couldn't sign out: harborloom can't be reached. Check your connection and try again."

type AccountSectionProps = {
  readonly me: AvatarMember
  /** Asks a guest first, who would lose everything with the account. */
  readonly onGuestSignOut: () => void
  readonly onVerify: (email: string) => void
}

/** With what the person signs in, and the ways out. */
export function AccountSection({ me, onGuestSignOut, onVerify }: AccountSectionProps) {
  const id = currentProfileId()
  const { data: profile } = useRecordsView(accountRecords, 'get', id === undefined ? undefined : { id })
  const known = useHostAccount()
  const [error, setError] = useState('')
  const [isDeleting, setDeleting] = useState(false)
  const [isBusy, leave] = useBusy(async () => {
    setError('')
    const host = getHost()
    const hasLeft = host ? host.account.signOutEverywhere() : signOut().then(() => true)
    if (!(await hasLeft.catch(() => false))) setError(NO_SIGN_OUT)
  })
  const ownEmail = profile && !isGuestEmail(profile.email) ? profile.email : undefined
  return (
    <MwStack gap={4}>
      <SettingsGroup>
        <AccountSignInState
          name={profile?.name || known?.name || me.name}
          email={ownEmail || known?.email || undefined}
          guest={profile?.isGuest ?? false}
          member={me}
          busy={isBusy}
          error={error}
          onSignOut={() => (profile?.isGuest ? onGuestSignOut() : void leave())}
        />
        {ownEmail && !profile?.emailVerifiedAt && (
          <SettingsActionRow
            id="verify-email"
            label="Verify your email"
            hint="You get $2 of free starter credit for bots."
            action="Verify"
            onClick={() => onVerify(ownEmail)}
          />
        )}
      </SettingsGroup>
      <SettingsGroup>
        <SettingsActionRow
          id="delete-account"
          label="Delete account"
          hint="Removes your sign-in, profile and bots. Past messages stay as Deleted user."
          action="Delete account"
          destructive
          onClick={() => setDeleting(true)}
        />
      </SettingsGroup>
      {isDeleting && <DeleteAccountFlow onClose={() => setDeleting(false)} />}
    </MwStack>
  )
}

type AccountSignInStateProps = {
  readonly name?: string
  readonly email?: string
  readonly guest: boolean
  readonly member?: AvatarMember
  readonly busy: boolean
  readonly error: string
  readonly onSignOut: () => void
}

export function AccountSignInState(props: AccountSignInStateProps) {
  const { name, email, guest, member, busy, error, onSignOut } = props
  const initials = cutText(name ?? '', 2).toUpperCase() || '?'
  return (
    <MwStack gap={2} data-setting="account">
      <Item flush>
        <MemberAvatar member={member ?? { name: name ?? '', initials }} size="medium" />
        <MwItemContent>
          <MwItemTitle>{member?.name ?? name ?? 'Not signed in'}</MwItemTitle>
          <MwItemDescription wrap>{signInLine(name, email)}</MwItemDescription>
        </MwItemContent>
        {name && (
          <MwItemActions>
            <SmallButton disabled={busy} onClick={onSignOut}>
              {busy ? 'Signing out…' : 'Sign out'}
            </SmallButton>
          </MwItemActions>
        )}
      </Item>
      <FormError>{error}</FormError>
      {name && <FormHint>{signInHint(email, guest)}</FormHint>}
    </MwStack>
  )
}

function signInLine(name?: string, email?: string): string {
  if (!name) return 'Sign in from the main window.'
  return email ? `@${name} · ${email}` : `Signed in as @${name}`
}

function signInHint(email: string | undefined, guest: boolean): string {
  if (email) return 'Sign in with your email and password on any computer.'
  return guest
    ? "You're a guest. Create an account to keep your servers and sign in on any computer."
    : 'Add an email to your account so you can sign in again.'
}

type HostAccount = Awaited<ReturnType<NonNullable<ReturnType<typeof getHost>>['account']['me']>>

/** What the desktop application knows of the account; a browser has none. */
function useHostAccount(): HostAccount {
  const [account, setAccount] = useState<HostAccount>()
  useEffect(() => {
    let isShown = true
    const ask = async () => {
      const answer = await getHost()?.account.me()
      if (isShown) setAccount(answer)
    }
    ask().catch(() => {}) // the record says enough
    return () => void (isShown = false)
  }, [])
  return account
}
