import * as stylex from '@stylexjs/stylex'
import { type IconName, toneIcons } from '../icons/icon.tsx'
import { alertColorTokens } from '../tokens/component-tokens.stylex.ts'

export type NoticeProps = {
  readonly variant?: keyof typeof noticeTones
  /** In place of the icon of its kind; false leaves it away. */
  readonly icon?: IconName | false | null
}

export const noticeTones = stylex.create({
  default: {
    backgroundColor: alertColorTokens.backgroundDefault,
    borderColor: alertColorTokens.borderDefault,
    color: alertColorTokens.textDefault,
  },
  success: {
    backgroundColor: alertColorTokens.backgroundSuccess,
    borderColor: alertColorTokens.borderSuccess,
    color: alertColorTokens.textSuccess,
  },
  warning: {
    backgroundColor: alertColorTokens.backgroundWarning,
    borderColor: alertColorTokens.borderWarning,
    color: alertColorTokens.textWarning,
  },
  destructive: {
    backgroundColor: alertColorTokens.backgroundDestructive,
    borderColor: alertColorTokens.borderDestructive,
    color: alertColorTokens.textDestructive,
  },
  information: {
    backgroundColor: alertColorTokens.backgroundInformation,
    borderColor: alertColorTokens.borderInformation,
    color: alertColorTokens.textInformation,
  },
})

export const noticeIcon = ({ variant = 'default', icon }: NoticeProps): IconName | false | null =>
  icon ?? (icon === null || variant === 'default' ? null : toneIcons[variant])
