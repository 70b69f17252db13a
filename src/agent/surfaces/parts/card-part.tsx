import * as stylex from '@stylexjs/stylex'
import { isRecord } from '#core/json-schema.ts'
import { Card, MwCardBody, MwCardDescription, MwCardFooter, MwCardHeader, MwCardTitle } from '#design/card/card.tsx'
import { MwIcon, isIconName } from '#design/icons/icon.tsx'
import { MwItemMedia } from '#design/items/item.tsx'
import { MwRow, MwStack } from '#design/layout/stacks.tsx'
import { Caption, Meta } from '#design/type/text.tsx'
import { oneOf, textOf } from '../bindings.ts'
import type { PartRenderer, SurfaceContext } from '../surface-context.ts'
import { partAvatar } from './part-avatar.tsx'
import { partBadge } from './part-badge.tsx'
import { toneClass, TONES } from './tones.ts'

export const cardPart = ({ list, string }: SurfaceContext): PartRenderer =>
  function card({ title, description, reference, badge, avatar, icon, tone, source, actions, children }, base) {
    const media = isRecord(avatar) ? partAvatar(avatar) : iconTile(icon, tone)
    const hasActions = Array.isArray(actions) && actions.length > 0
    const header = (
      <MwStack gap={3} grow>
        <MwRow justify="between" wrap={false}>
          <MwCardTitle>
            {string(title, base)}
            {reference !== undefined && (
              <>
                {' '}
                <Meta>{string(reference, base)}</Meta>
              </>
            )}
          </MwCardTitle>
          {partBadge(badge)}
        </MwRow>
        {description !== undefined && <MwCardDescription>{string(description, base)}</MwCardDescription>}
      </MwStack>
    )
    return (
      <Card>
        {(title !== undefined || description !== undefined) && (
          <MwCardHeader>
            {media ? (
              <MwRow gap={3} wrap={false}>
                {media}
                {header}
              </MwRow>
            ) : (
              header
            )}
          </MwCardHeader>
        )}
        <MwCardBody>
          <MwStack gap={4}>{list(children, base)}</MwStack>
        </MwCardBody>
        {(isRecord(source) || hasActions) && (
          <MwCardFooter {...stylex.props(styles.foot)}>
            {isRecord(source) && sourceLine(source)}
            {hasActions && <MwRow {...stylex.props(styles.atEnd)}>{list(actions, base, 'small')}</MwRow>}
          </MwCardFooter>
        )}
      </Card>
    )
  }

const iconTile = (icon: unknown, tone: unknown) =>
  typeof icon === 'string' &&
  isIconName(icon) && (
    <MwItemMedia variant="icon" className={toneClass(oneOf(tone, TONES, 'neutral'))}>
      <MwIcon name={icon} />
    </MwItemMedia>
  )

/** Where the data came from, and whether anybody has checked them. */
function sourceLine({ from, time, dateTime, kind }: Readonly<Record<string, unknown>>) {
  const isClaim = kind === 'claim'
  return (
    <Caption {...stylex.props(styles.source)}>
      <MwIcon
        name={isClaim ? 'circleDashed' : 'verified'}
        size="small"
        className={isClaim ? toneClass('warning') : undefined}
      />
      {isClaim ? `Reported by ${textOf(from)}, not checked` : `Read from ${textOf(from)}`}
      {time !== undefined && (
        <>
          <span aria-hidden="true">·</span>
          <time dateTime={textOf(dateTime)}>{textOf(time)}</time>
        </>
      )}
    </Caption>
  )
}

const styles = stylex.create({
  foot: { justifyContent: 'space-between' },
  atEnd: { marginInlineStart: 'auto' },
  source: { alignItems: 'center', display: 'inline-flex', flexWrap: 'wrap', gap: '0.25rem' },
})
