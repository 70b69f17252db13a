import * as stylex from '@stylexjs/stylex'
import { iconSizeTokens } from '#design/tokens/tokens.stylex.ts'
import { CustomEmoji } from '#src/conversation/emoji/custom-emoji.tsx'
import { ReferenceIcon } from '#src/conversation/text/reference-chip.tsx'
import { MemberAvatar } from '#src/people/avatars/member-avatar.tsx'
import type { Suggestion } from './composer-triggers.ts'

export function SuggestionIcon({ suggestion }: { readonly suggestion: Suggestion }) {
  const { emoji, member, reference } = suggestion
  if (emoji) {
    return (
      <span aria-hidden="true" {...stylex.props(styles.box)}>
        <CustomEmoji emoji={emoji} {...stylex.props(styles.emoji)} />
      </span>
    )
  }
  if (member) return <MemberAvatar member={{ ...member, online: false }} size="small" />
  return reference && <ReferenceIcon kind={reference.kind} />
}

const styles = stylex.create({
  box: { display: 'flex', flexShrink: 0, justifyContent: 'center', width: iconSizeTokens.sizeWidthMedium },
  emoji: { height: '1lh', objectFit: 'contain', width: '1lh' },
})
