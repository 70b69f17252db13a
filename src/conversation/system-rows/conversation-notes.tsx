import * as stylex from '@stylexjs/stylex'
import type { ComponentProps, ReactNode } from 'react'
import { LinkButton } from '#design/button/link-button.tsx'
import { MwIcon } from '#design/icons/icon.tsx'
import { mergeClassName } from '#design/styles/class-names.ts'
import { surfaceStyles } from '#design/styles/surface-styles.ts'
import { colorTokens, dimensionTokens, spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { Meta, Note, Text } from '#design/type/text.tsx'
import { typography } from '#design/type/typography.ts'
import { HoverCardContent } from '#kit/overlays/hover-card/hover-card-parts.tsx'

type IntroProps = { readonly title?: ReactNode; readonly description: ReactNode; readonly children?: ReactNode }

/** Stands above the first message of a place. */
export const ConversationIntro = ({ title, description, children }: IntroProps) => (
  <div {...stylex.props(styles.intro)}>
    {title && (
      <Text as="h2" variant="pageTitle">
        {title}
      </Text>
    )}
    <Note>{description}</Note>
    {children}
  </div>
)

/** Below what nobody else in the place sees. */
export const OnlyYouNotice = ({ onDismiss }: { readonly onDismiss?: () => void }) => (
  <Meta as="p" {...stylex.props(styles.notice)}>
    <MwIcon name="eye" size="small" />
    <span>
      Only you can see this
      {onDismiss && (
        <>
          {' · '}
          <LinkButton onClick={onDismiss}>Dismiss</LinkButton>
        </>
      )}
    </span>
  </Meta>
)

type HoverCardProps = ComponentProps<typeof HoverCardContent> & {
  /** For content that draws its own spacing. */
  readonly flush?: boolean
}

/** Pixels between a link and its card. */
const SIDE_OFFSET = 6

export function MessageHoverCardContent(props: HoverCardProps) {
  const { sideOffset = SIDE_OFFSET, flush = false, className, ...rest } = props
  const { className: own } = stylex.props(
    surfaceStyles.popup,
    typography.navigation,
    styles.card,
    flush && styles.flush,
  )
  return <HoverCardContent {...rest} sideOffset={sideOffset} className={mergeClassName(own, className)} />
}

const styles = stylex.create({
  intro: {
    display: 'flex',
    flexDirection: 'column',
    gap: spaceTokens.size2,
    maxWidth: dimensionTokens.widthReadingContent,
    paddingBlock: spaceTokens.size4,
    paddingInline: spaceTokens.size4,
  },
  notice: { alignItems: 'center', color: colorTokens.textMuted, display: 'flex', gap: spaceTokens.size1_5 },
  card: {
    display: 'grid',
    gap: spaceTokens.size2,
    maxWidth: `min(${dimensionTokens.widthPopover}, var(--available-width))`,
    padding: spaceTokens.size3,
  },
  flush: { gap: 0, padding: 0 },
})
