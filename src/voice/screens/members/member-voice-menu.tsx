import * as stylex from '@stylexjs/stylex'
import { type MouseEvent, type ReactNode, useRef, useState, useSyncExternalStore } from 'react'
import { MwSliderControl, MwSliderIndicator, MwSliderThumb, MwSliderTrack, Slider } from '#design/choices/slider.tsx'
import { MwIcon } from '#design/icons/icon.tsx'
import {
  MwMenuCheckboxItem,
  MwMenuContent,
  MwMenuItem,
  MwMenuSectionLabel,
  MwMenuSeparator,
} from '#design/menus/menu.tsx'
import { focusStyles } from '#design/styles/focus-styles.ts'
import { colorTokens, cornerTokens, spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { MenuGroup, MenuTrigger } from '#kit/menus/menu/menu-parts.tsx'
import { MenuRoot } from '#kit/menus/menu/menu-root.tsx'
import { followingState } from '#src/agent/following/follow-stores.ts'
import { startFollowing, stopFollowing } from '#src/agent/following/following.ts'
import { getPreferences, savePreferences, usePreferences } from '#src/host/preferences/preferences.ts'
import { MemberModerationItems, type VoiceModeration } from './member-moderation-items.tsx'
import type { VoiceMember } from './voice-member.ts'

type MemberVoiceMenuProps = {
  readonly member: VoiceMember
  /** The row is the person's own. */
  readonly self: boolean
  readonly mod?: VoiceModeration
  readonly channelId: string
  /** The row, all of which opens the menu. */
  readonly children: ReactNode
}

export function MemberVoiceMenu({ member, self, mod, channelId, children }: MemberVoiceMenuProps) {
  const moderation = mod && <MemberModerationItems member={member} mod={mod} channelId={channelId} separated={!self} />
  const trigger = useRef<HTMLButtonElement>(null)
  /** Else the channel's menu would open. */
  const openOwn = (event: MouseEvent) => {
    event.preventDefault()
    event.stopPropagation()
    trigger.current?.click()
  }
  return (
    <MenuRoot>
      <div onContextMenu={openOwn} {...stylex.props(styles.row)}>
        {/* The row has a button of its own, which can't stand inside another one. */}
        <MenuTrigger ref={trigger} aria-label={member.name} className={area} />
        {children}
      </div>
      <MwMenuContent align="start">
        {self ? (
          <MenuGroup>
            <MwMenuSectionLabel>{member.name}</MwMenuSectionLabel>
            {moderation}
          </MenuGroup>
        ) : (
          <>
            <OwnItems {...member} />
            {moderation}
          </>
        )}
      </MwMenuContent>
    </MenuRoot>
  )
}

/** What one person sets for themselves about another. */
function OwnItems({ id, name }: Pick<VoiceMember, 'id' | 'name'>) {
  const { userVolumes, userMutes } = usePreferences()
  const stored = Math.round((userVolumes[id] ?? 1) * 100)
  const [moved, setMoved] = useState({ stored, volume: stored })
  if (moved.stored !== stored) setMoved({ stored, volume: stored })
  const target = useSyncExternalStore(followingState.subscribe, () => followingState.get()?.target)
  const isFollowed = target === `user:${id}`
  return (
    <>
      <MenuGroup>
        <MwMenuSectionLabel {...stylex.props(styles.label)}>
          <span {...stylex.props(styles.name)}>{name}</span>
          <span {...stylex.props(styles.figure)}>{moved.volume}%</span>
        </MwMenuSectionLabel>
        <div ref={keepKeys} data-follow-ignore="" {...stylex.props(styles.slider)}>
          <Slider
            value={moved.volume}
            min={0}
            max={200}
            step={5}
            onValueChange={volume => setMoved({ stored, volume: Number(volume) })}
            onValueCommit={volume => saveVolume(id, Number(volume))}
          >
            <MwSliderControl>
              <MwSliderTrack>
                <MwSliderIndicator />
                <MwSliderThumb aria-label={`${name}'s volume`} />
              </MwSliderTrack>
            </MwSliderControl>
          </Slider>
        </div>
      </MenuGroup>
      <MwMenuSeparator />
      <MwMenuItem onSelect={() => (isFollowed ? stopFollowing() : startFollowing({ kind: 'user', id, name }))}>
        <MwIcon name={isFollowed ? 'eyeOff' : 'eye'} />
        {isFollowed ? `Stop following ${name}` : `Follow ${name}`}
      </MwMenuItem>
      <MwMenuCheckboxItem
        value="mute-for-me"
        checked={userMutes.includes(id)}
        onCheckedChange={checked => saveMute(id, checked)}
      >
        Mute for me
      </MwMenuCheckboxItem>
      {moved.volume !== 100 && <MwMenuItem onSelect={() => saveVolume(id, 100)}>Reset volume</MwMenuItem>}
    </>
  )
}

function saveVolume(id: string, volume: number): void {
  const { [id]: _, ...others } = getPreferences().userVolumes
  savePreferences({ userVolumes: volume === 100 ? others : { ...others, [id]: volume / 100 } })
}

function saveMute(id: string, isMuted: boolean): void {
  const others = getPreferences().userMutes.filter(muted => muted !== id)
  savePreferences({ userMutes: isMuted ? [...others, id] : others })
}

/** Arrow keys move the slider, not through the menu. */
function keepKeys(slider: HTMLElement | null) {
  const keep = (event: KeyboardEvent) => {
    if (event.key !== 'Escape' && event.key !== 'Tab') event.stopPropagation()
  }
  slider?.addEventListener('keydown', keep)
  return () => slider?.removeEventListener('keydown', keep)
}

const styles = stylex.create({
  row: {
    backgroundColor: {
      default: 'transparent',
      ':is(:hover, :has([aria-expanded="true"]))': colorTokens.backgroundNeutralTint,
    },
    borderRadius: cornerTokens.cornerMedium,
    position: 'relative',
  },
  area: {
    backgroundColor: 'transparent',
    borderRadius: 'inherit',
    borderStyle: 'none',
    cursor: 'pointer',
    inset: 0,
    padding: 0,
    position: 'absolute',
    width: '100%',
    zIndex: 1,
  },
  label: { display: 'flex', gap: spaceTokens.size4, justifyContent: 'space-between' },
  name: { minWidth: 0, overflow: 'hidden', textOverflow: 'ellipsis', whiteSpace: 'nowrap' },
  figure: { fontVariantNumeric: 'tabular-nums' },
  slider: { paddingInline: spaceTokens.size2 },
})
const { className: area } = stylex.props(focusStyles.ring, styles.area)
