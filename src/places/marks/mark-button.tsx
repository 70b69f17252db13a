import * as stylex from '@stylexjs/stylex'
import type { IconName } from '#design/icons/icon.tsx'
import { focusStyles } from '#design/styles/focus-styles.ts'
import { colorTokens, cornerTokens } from '#design/tokens/tokens.stylex.ts'
import { MarkIcon } from './mark-icon.tsx'
import { MarkPicker, type MarkPickerProps } from './mark-picker.tsx'

type MarkButtonProps = {
  readonly mark: MarkPickerProps['mark']
  readonly fallback: IconName
  /** Without it the mark can't be changed here. */
  readonly onChange?: MarkPickerProps['onChange']
  readonly label?: string
  readonly compact?: boolean
}

/** A place's mark, and the way to change it. */
export function MarkButton(props: MarkButtonProps) {
  const { mark, fallback, onChange, label = 'Change icon and color', compact = false } = props
  const icon = <MarkIcon mark={mark} fallback={fallback} {...stylex.props(styles.filling)} />
  const box = stylex.props(styles.box, compact && styles.compact)
  if (!onChange) {
    return (
      <span {...box} aria-hidden>
        {icon}
      </span>
    )
  }
  const button = stylex.props(styles.box, compact && styles.compact, focusStyles.ring, styles.button)
  return (
    <MarkPicker mark={mark} onChange={onChange}>
      <button {...button} type="button" aria-label={label}>
        {icon}
      </button>
    </MarkPicker>
  )
}

const styles = stylex.create({
  box: { display: 'inline-flex', flexShrink: 0, height: '1.25rem', width: '1.25rem' },
  compact: { height: '1rem', width: '1rem' },
  button: {
    backgroundColor: {
      default: 'transparent',
      ':is(:hover, [data-popup-open])': colorTokens.backgroundNeutralTintHover,
    },
    borderRadius: cornerTokens.cornerSmall,
    borderStyle: 'none',
    color: 'inherit',
    cursor: 'pointer',
    padding: 0,
  },
  filling: { height: '100%', width: '100%' },
})
