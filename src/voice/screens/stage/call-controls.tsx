import * as stylex from '@stylexjs/stylex'
import { Button } from '#design/button/button.tsx'
import { Toggle } from '#design/choices/toggle.tsx'
import { MwIcon } from '#design/icons/icon.tsx'
import { colorTokens, cornerTokens, dimensionTokens, spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { ToolbarButton, ToolbarRoot } from '#kit/controls/toolbar/toolbar-parts.tsx'
import { consentTexts } from './call-texts.ts'
import { ControlIcon, type ControlLook, Tipped } from './voice-control-button.tsx'

type Control = {
  readonly on: boolean
  /** Why it can't be used now. */
  readonly locked?: string
  readonly onToggle: () => void
}

export type CallControlsSpec = {
  /** `listening`: in the call without a microphone. */
  readonly mic: Control & { readonly listening?: boolean }
  readonly deafen: Control & Pick<CallControlToggleProps, 'confirm'>
  readonly camera: Control
  /** `busy`: what it waits for. */
  readonly share: Control & { readonly busy?: string }
  readonly onLeave: () => void
}

/** The bar below a call. */
export const CallControls = ({ mic, deafen, camera, share, onLeave }: CallControlsSpec) => (
  // A follower's own microphone and camera stay as they are.
  <ToolbarRoot aria-label="Call controls" data-follow-ignore="" {...stylex.props(styles.bar)}>
    <CallControlToggle
      icon={mic.on ? 'microphone' : 'microphoneOff'}
      label={mic.listening ? 'Turn on microphone' : mic.on ? 'Mute' : 'Unmute'}
      pressed={!mic.on && !mic.listening}
      locked={mic.locked}
      confirm={mic.on ? undefined : consentTexts.microphone}
      onClick={mic.onToggle}
    />
    <CallControlToggle
      icon={deafen.on ? 'headphonesOff' : 'headphones'}
      label={deafen.on ? 'Undeafen' : 'Deafen'}
      pressed={deafen.on}
      locked={deafen.locked}
      confirm={deafen.confirm}
      onClick={deafen.onToggle}
    />
    <CallControlToggle
      icon={camera.on ? 'camera' : 'cameraOff'}
      label={camera.on ? 'Turn off camera' : 'Turn on camera'}
      pressed={camera.on}
      locked={camera.locked}
      confirm={camera.on ? undefined : consentTexts.camera}
      onClick={camera.onToggle}
    />
    <CallControlToggle
      icon="screenShare"
      label={share.on ? 'Stop sharing' : 'Share your screen'}
      pressed={share.on}
      locked={share.locked}
      busy={share.busy}
      confirm={share.on ? undefined : consentTexts.screen}
      onClick={share.onToggle}
    />
    <Tipped tip="Leave call">
      <ToolbarButton
        render={<Button variant="destructive" size="large" {...stylex.props(styles.leave)} />}
        aria-label="Leave call"
        data-agent-confirm="Leaves the call"
        onClick={onLeave}
      >
        <MwIcon name="hangUp" />
      </ToolbarButton>
    </Tipped>
  </ToolbarRoot>
)

type CallControlToggleProps = ControlLook & {
  /** What an agent's press does, where the person must agree to it. */
  readonly confirm?: string
  readonly onClick: () => void
}

export function CallControlToggle(props: CallControlToggleProps) {
  const { icon, label, pressed, locked, busy, confirm, onClick } = props
  const text = busy ?? locked ?? label
  return (
    <Tipped tip={text}>
      <Toggle
        variant="soft"
        size="large"
        aria-label={text}
        aria-busy={busy !== undefined || undefined}
        data-agent-confirm={confirm}
        pressed={pressed}
        disabled={busy !== undefined || locked !== undefined}
        onPressedChange={onClick}
        {...stylex.props(styles.round)}
      >
        <ControlIcon icon={icon} busy={busy} />
      </Toggle>
    </Tipped>
  )
}

const styles = stylex.create({
  bar: {
    alignItems: 'center',
    display: 'flex',
    flexWrap: 'wrap',
    gap: spaceTokens.size2,
    justifyContent: 'center',
  },
  round: {
    backgroundColor: { default: null, ':is([data-pressed])': colorTokens.backgroundInverse },
    borderRadius: cornerTokens.cornerFull,
    color: { default: colorTokens.textDefault, ':is([data-pressed])': colorTokens.textOnInverse },
    paddingInline: 0,
    width: dimensionTokens.heightLarge,
  },
  leave: { borderRadius: cornerTokens.cornerFull, paddingInline: spaceTokens.size6 },
})
