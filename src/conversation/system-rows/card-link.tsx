import * as stylex from '@stylexjs/stylex'
import { LinkButton } from '#design/button/link-button.tsx'
import { MwIcon } from '#design/icons/icon.tsx'
import { focusStyles } from '#design/styles/focus-styles.ts'
import { colorTokens, cornerTokens, spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { Meta, Text } from '#design/type/text.tsx'
import { typography } from '#design/type/typography.ts'
import { HoverCardRoot, HoverCardTrigger } from '#kit/overlays/hover-card/hover-card-parts.tsx'
import { MessageHoverCardContent } from './conversation-notes.tsx'

const OPEN_AFTER_MS = 350
const CLOSE_AFTER_MS = 150

type CardLinkProps = {
  readonly ticketKey?: string
  readonly title?: string
  readonly status?: string
  readonly onOpen: () => void
}

/** Leads from a message to the card that was made from it. */
export function CardLink({ ticketKey, title, status, onOpen }: CardLinkProps) {
  const label = (
    <>
      <MwIcon name="kanban" size="small" />
      {ticketKey ?? 'Card'}
    </>
  )
  if (!title) {
    return (
      <LinkButton tone="muted" onClick={onOpen} className={button}>
        {label}
      </LinkButton>
    )
  }
  const facts = [ticketKey, status].filter(Boolean).join(' · ')
  return (
    <HoverCardRoot delay={OPEN_AFTER_MS} closeDelay={CLOSE_AFTER_MS}>
      <HoverCardTrigger
        href={`#${ticketKey ?? 'card'}`}
        onClick={event => {
          event.preventDefault()
          onOpen()
        }}
        className={link}
      >
        {label}
      </HoverCardTrigger>
      <MessageHoverCardContent side="top" flush>
        <div {...stylex.props(styles.card)}>
          {facts && <Meta>{facts}</Meta>}
          <Text variant="itemTitle">{title}</Text>
        </div>
      </MessageHoverCardContent>
    </HoverCardRoot>
  )
}

const HOVERED = ':is(:hover, [data-preview~="hover"])'

const styles = stylex.create({
  link: {
    alignItems: 'center',
    alignSelf: 'start',
    borderRadius: cornerTokens.cornerSmall,
    color: { default: colorTokens.textMuted, [HOVERED]: colorTokens.textDefault },
    display: 'inline-flex',
    gap: spaceTokens.size1,
    textDecoration: 'none',
    width: 'fit-content',
  },
  card: { display: 'grid', gap: spaceTokens.size1, padding: spaceTokens.size3 },
})

const { className: link } = stylex.props(typography.metadata, focusStyles.ring, styles.link)
const { className: button } = stylex.props(typography.metadata, styles.link)
