import * as stylex from '@stylexjs/stylex'
import type { ReactElement } from 'react'
import { MwIcon } from '#design/icons/icon.tsx'
import { MwPopoverContent } from '#design/overlays/popover.tsx'
import { focusStyles } from '#design/styles/focus-styles.ts'
import { colorTokens, cornerTokens, spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { RadioGroup, RadioRoot } from '#kit/controls/radio-group/radio-parts.tsx'
import { PopoverRoot, PopoverTrigger } from '#kit/overlays/popover/popover-parts.tsx'
import { BotAvatar } from '../avatars/bot-avatar.tsx'

/** Faces to choose from. Each is drawn from its word. */
export const botFaces = [
  'comet',
  'bloom',
  'orbit',
  'ember',
  'tide',
  'spark',
  'moss',
  'dusk',
  'pebble',
  'fern',
  'frost',
  'petal',
] as const
export type BotFace = (typeof botFaces)[number]

type FacePickerProps = {
  readonly value?: string
  readonly onPick: (face: BotFace) => void
  /** What opens it. */
  readonly children: ReactElement
}

/** Lets a bot's owner choose its face. It stays open to try some. */
export function FacePicker({ value, onPick, children }: FacePickerProps) {
  const pick = (word: unknown) => {
    const face = botFaces.find(known => known === word)
    if (face) onPick(face)
  }
  return (
    <PopoverRoot>
      <PopoverTrigger render={children} />
      <MwPopoverContent flush align="start" aria-label="Pick a face" data-follow-ignore="" className={popup}>
        <RadioGroup aria-label="Faces" value={value ?? ''} onValueChange={pick} {...stylex.props(styles.grid)}>
          {botFaces.map(face => (
            <RadioRoot key={face} value={face} aria-label={face} className={choice}>
              <BotAvatar seed={face} size="medium" />
              {face === value && <MwIcon name="check" size="small" weight="bold" {...stylex.props(styles.check)} />}
            </RadioRoot>
          ))}
        </RadioGroup>
      </MwPopoverContent>
    </PopoverRoot>
  )
}

const styles = stylex.create({
  popup: { width: 'fit-content' },
  grid: {
    display: 'grid',
    gap: spaceTokens.size1,
    gridTemplateColumns: 'repeat(4, auto)',
    padding: spaceTokens.size2,
  },
  choice: {
    backgroundColor: {
      default: 'transparent',
      ':is([aria-checked="true"])': colorTokens.backgroundNeutralTintHover,
      ':is(:hover):not([aria-checked="true"])': colorTokens.backgroundNeutralTint,
    },
    borderRadius: cornerTokens.cornerMedium,
    borderStyle: 'none',
    cursor: 'pointer',
    display: 'flex',
    padding: spaceTokens.size1,
    position: 'relative',
  },
  check: {
    backgroundColor: colorTokens.backgroundAccent,
    borderRadius: cornerTokens.cornerFull,
    bottom: 0,
    color: '#fff',
    padding: '1px',
    position: 'absolute',
    right: 0,
  },
})

const { className: popup } = stylex.props(styles.popup)
const { className: choice } = stylex.props(focusStyles.ring, styles.choice)
