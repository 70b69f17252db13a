import * as stylex from '@stylexjs/stylex'
import { type ReactNode, useRef } from 'react'
import { Button, OutlineButton } from '#design/button/button.tsx'
import { Input } from '#design/fields/input.tsx'
import { Textarea } from '#design/fields/textarea.tsx'
import { MwIcon } from '#design/icons/icon.tsx'
import { MwStack } from '#design/layout/stacks.tsx'
import { entrances } from '#design/motion/entrances.ts'
import { MwDialogDescription, MwDialogFooter, MwDialogTitle } from '#design/overlays/dialog-parts.tsx'
import { avatarSizeTokens, colorTokens, cornerTokens, motionTokens, spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { Text } from '#design/type/text.tsx'
import { BotAvatar } from '#src/people/avatars/bot-avatar.tsx'
import { BotCursor } from './bot-cursor.tsx'
import type { DraftField, DraftValues } from './draft-values.ts'
import { useDraftPlay } from './use-draft-play.ts'

type BotDraftCardProps = {
  /** What it becomes. */
  readonly target: DraftValues
  /** The bot that is changed, as it was. */
  readonly edited?: { readonly name: string; readonly values: DraftValues }
  /** Of its face, until it has one. */
  readonly seed?: string
  /** Such as `#general`. */
  readonly place?: string
  readonly onComplete: () => void
  readonly onCancel: () => void
}

/** Shows what a bot became: it fills itself in, and can be pressed sooner. */
export function BotDraftCard({ target, edited, seed, place, onComplete, onCancel }: BotDraftCardProps) {
  const card = useRef<HTMLDivElement>(null)
  const { scene, isStill, complete } = useDraftPlay({ start: edited?.values, target, card, onComplete })
  const { values, filling, settled, phase, hovered, pointer } = scene
  const isDone = phase === 'done'
  const face = values.Face || seed || values.Name
  const field = (name: DraftField, control: ReactNode) => (
    <MwStack
      as="label"
      gap={1}
      data-filling={filling === name ? '' : undefined}
      className={filling === name ? filledFrame : frame}
    >
      <Text variant="formLabel">{name}</Text>
      {control}
    </MwStack>
  )
  const shown = (name: DraftField) => ({ readOnly: true, value: values[name], 'data-draft-field': name })
  return (
    <div ref={card} data-slot="bot-draft" {...stylex.props(styles.card, !isStill && entrances.scaleIn)}>
      <header {...stylex.props(styles.header)}>
        <span {...stylex.props(styles.face, settled && !isStill && styles.ripple)}>
          {face ? (
            <BotAvatar seed={face} size="large" mood={filling ? 'replying' : phase === 'typing' ? 'idle' : 'done'} />
          ) : (
            <MwIcon name="bot" size="large" />
          )}
        </span>
        <MwStack gap={2}>
          <MwDialogTitle>{edited ? `Edit ${edited.name}` : 'New bot'}</MwDialogTitle>
          <MwDialogDescription role="status">
            {statusLine({ isDone, isChange: edited !== undefined, name: values.Name, place })}
          </MwDialogDescription>
        </MwStack>
      </header>
      {field('Name', <Input {...shown('Name')} placeholder="e.g. Quip" maxLength={20} />)}
      {field('Job', <Textarea {...shown('Job')} rows={3} placeholder="What the bot does" className={job} />)}
      {field('Tone', <Input {...shown('Tone')} placeholder="Warm and brief" />)}
      {field('Face', <Input {...shown('Face')} placeholder="spark" maxLength={40} />)}
      <MwDialogFooter>
        <OutlineButton disabled={isDone} onClick={onCancel}>
          Cancel
        </OutlineButton>
        <Button
          data-draft-submit=""
          data-preview={pointer.down && phase === 'clicking' ? 'active' : hovered ? 'hover' : undefined}
          disabled={isDone || !values.Name || !values.Job}
          onClick={complete}
        >
          {isDone && <MwIcon name="check" size="small" weight="bold" />}
          {edited ? (isDone ? 'Saved' : 'Save') : isDone ? 'Created' : 'Create'}
        </Button>
      </MwDialogFooter>
      {!isStill && <BotCursor {...pointer} name={values.Name || edited?.name || 'New bot'} />}
    </div>
  )
}

type Status = {
  readonly isDone: boolean
  readonly isChange: boolean
  readonly name: string
  readonly place: string | undefined
}

function statusLine({ isDone, isChange, name, place }: Status): string {
  if (isChange) return isDone ? 'Changes saved.' : 'Applying your updates…'
  if (isDone) return place ? `Joining ${place}…` : 'Opening chat…'
  return `Setting up ${name || 'your bot'}${place ? ` for ${place}` : ''}`
}

const ripple = stylex.keyframes({
  from: { boxShadow: `0 0 0 0 ${colorTokens.backgroundAccent}`, opacity: 0.6 },
  to: { boxShadow: `0 0 0 1rem ${colorTokens.backgroundAccent}`, opacity: 0 },
})

const styles = stylex.create({
  card: {
    display: 'flex',
    flexDirection: 'column',
    gap: spaceTokens.size3,
    // The pointer may reach into the dialog's padding, and gives it nothing to scroll.
    overflow: 'clip',
    overflowClipMargin: spaceTokens.size6,
    position: 'relative',
  },
  header: { alignItems: 'center', display: 'flex', gap: spaceTokens.size3, paddingInlineEnd: spaceTokens.size8 },
  face: {
    alignItems: 'center',
    display: 'flex',
    flexShrink: 0,
    height: avatarSizeTokens.sizeDiameterLarge,
    justifyContent: 'center',
    position: 'relative',
    width: avatarSizeTokens.sizeDiameterLarge,
  },
  ripple: {
    '::after': {
      animationDuration: '0.7s',
      animationFillMode: 'forwards',
      animationName: ripple,
      animationTimingFunction: motionTokens.easingStandard,
      borderRadius: cornerTokens.cornerFull,
      content: '""',
      inset: spaceTokens.size2,
      pointerEvents: 'none',
      position: 'absolute',
    },
  },
  frame: {
    borderRadius: cornerTokens.cornerMedium,
    outlineColor: 'transparent',
    outlineOffset: spaceTokens.size1,
    outlineStyle: 'solid',
    outlineWidth: '2px',
    transitionDuration: motionTokens.durationFast,
    transitionProperty: 'outline-color',
  },
  filled: { outlineColor: colorTokens.backgroundAccentTint },
  job: { resize: 'none' },
})
const { className: frame } = stylex.props(styles.frame)
const { className: filledFrame } = stylex.props(styles.frame, styles.filled)
const { className: job } = stylex.props(styles.job)
