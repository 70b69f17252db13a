import * as stylex from '@stylexjs/stylex'
import type { ComponentProps, ReactElement } from 'react'
import { Button } from '#design/button/button.tsx'
import { type IconName, MwIcon } from '#design/icons/icon.tsx'
import { Spinner } from '#design/indicators/spinner.tsx'
import { MwTooltipContent } from '#design/overlays/tooltip.tsx'
import { colorTokens } from '#design/tokens/tokens.stylex.ts'
import { TooltipRoot, TooltipTrigger } from '#kit/overlays/tooltip/tooltip-parts.tsx'

/** What a call's control says of itself. */
export type ControlLook = {
  readonly icon: IconName
  readonly label: string
  readonly pressed: boolean
  /** Why it can't be used now. */
  readonly locked?: string
  /** What it waits for. */
  readonly busy?: string
}

type TippedProps = {
  readonly tip: string
  readonly side?: ComponentProps<typeof MwTooltipContent>['side']
  readonly children: ReactElement
}

/** A control with its name beside it while the pointer or the focus is on it. */
export const Tipped = ({ tip, side, children }: TippedProps) => (
  <TooltipRoot>
    <TooltipTrigger render={children} />
    <MwTooltipContent side={side}>{tip}</MwTooltipContent>
  </TooltipRoot>
)

/** While the control waits for something a spinner takes the icon's place. */
export const ControlIcon = ({ icon, busy, className }: Pick<ControlLook, 'icon' | 'busy'> & { className?: string }) =>
  busy === undefined ? <MwIcon name={icon} className={className} /> : <Spinner role="presentation" aria-hidden />

type VoiceControlButtonProps = ControlLook &
  Omit<ComponentProps<typeof Button>, keyof ControlLook | 'children' | 'onClick'> & {
    readonly tipSide?: TippedProps['side']
    /** Of the icon. */
    readonly iconStyle?: string
    readonly onClick: () => void
  }

/** A control outside the stage. Locked, it can still be reached, so that one learns why. */
export function VoiceControlButton(props: VoiceControlButtonProps) {
  const { icon, label, pressed, locked, busy, tipSide, iconStyle, onClick, ...rest } = props
  const text = busy ?? locked ?? label
  const isOff = busy !== undefined || locked !== undefined
  return (
    <Tipped tip={text} side={tipSide}>
      <Button
        {...rest}
        aria-label={text}
        aria-pressed={pressed}
        aria-disabled={isOff || undefined}
        data-disabled={isOff ? '' : undefined}
        aria-busy={busy !== undefined || undefined}
        onClick={() => {
          if (!isOff) onClick()
        }}
      >
        <ControlIcon icon={icon} busy={busy} className={iconStyle} />
      </Button>
    </Tipped>
  )
}

export const VoiceDockButton = (props: VoiceControlButtonProps) => (
  <VoiceControlButton size="small" variant={props.pressed ? 'primary' : 'secondary'} {...props} />
)

type IconToggleProps = VoiceControlButtonProps & {
  /** Shows in the icon's colour that something is turned off. */
  readonly off: boolean
}

export const VoiceIconToggle = ({ off, ...props }: IconToggleProps) => (
  <VoiceControlButton size="icon-small" variant="ghost" iconStyle={off ? offIcon : undefined} {...props} />
)

const styles = stylex.create({ off: { color: colorTokens.textDestructive } })
const { className: offIcon } = stylex.props(styles.off)
