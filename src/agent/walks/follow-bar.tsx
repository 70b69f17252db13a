import { QuietButton, SmallButton } from '#design/button/button.tsx'
import { MwIcon } from '#design/icons/icon.tsx'
import type { FollowingState } from '../following/follow-stores.ts'
import { resyncFollowing, stopFollowing } from '../following/following.ts'
import { Pill, Quiet } from './pill.tsx'
import { toneClass } from './tone-class.ts'

type FollowBarProps = { readonly following: FollowingState }

/** Says whose view the window shows, leads back to it, and ends that. */
export function FollowBar({ following }: FollowBarProps) {
  const { kind, name, status, drifted } = following
  const isLive = status === 'live'
  return (
    <Pill data-slot="follow-bar">
      <MwIcon name={kind === 'bot' ? 'bot' : 'eye'} className={toneClass(isLive)} />
      <FollowStatusText following={following} />
      {isLive && drifted && (
        <QuietButton aria-label={`Snap back to ${name}`} onClick={resyncFollowing}>
          Snap back
        </QuietButton>
      )}
      <SmallButton aria-label={`Stop following ${name}`} onClick={stopFollowing}>
        Stop
      </SmallButton>
    </Pill>
  )
}

export function FollowStatusText({ following: { name, status, drifted, step } }: FollowBarProps) {
  const who = <strong>{name}</strong>
  switch (status) {
    case 'connecting':
      return <span>Connecting to {who}…</span>
    case 'private':
      return (
        <span>
          {who} <Quiet>is in a private view</Quiet>
        </span>
      )
    case 'offline':
      return (
        <span>
          {who} <Quiet>is offline</Quiet>
        </span>
      )
    case 'waiting':
      return <span>Waiting for {who}’s walkthrough…</span>
    case 'live': {
      const more = drifted ? 'Looking around' : step
      return (
        <span>
          Following {who}
          {more && <Quiet>{` · ${more}`}</Quiet>}
        </span>
      )
    }
  }
}
