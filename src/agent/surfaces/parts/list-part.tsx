import * as stylex from '@stylexjs/stylex'
import { useEffect, useRef } from 'react'
import { isRecord } from '#core/json-schema.ts'
import { MwButtonSpinner } from '#design/button/button-spinner.tsx'
import { SmallButton } from '#design/button/button.tsx'
import { isIconName, MwIcon } from '#design/icons/icon.tsx'
import { MwItemGroup } from '#design/items/item-list.tsx'
import { Item, MwItemActions, MwItemContent, MwItemDescription, MwItemMedia, MwItemTitle } from '#design/items/item.tsx'
import { spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { Meta } from '#design/type/text.tsx'
import { resolveBindings, textOf } from '../bindings.ts'
import { valueAtPointer } from '../data-pointer.ts'
import { guardInvalidNumbers } from '../invalid-number-guard.ts'
import type { PartRenderer, SurfaceContext } from '../surface-context.ts'
import { type ActionEvent, eventOf } from './action-event.ts'
import { partAvatar } from './part-avatar.tsx'
import { partBadge } from './part-badge.tsx'

export const listPart = ({ data, onAction, pathOf, rows, send, string }: SurfaceContext): PartRenderer =>
  function list(component, base) {
    const { label, items } = component
    const path = pathOf(items, base)
    const stored = path === undefined ? items : valueAtPointer(data, path)
    const press = ({ name, context: authored }: ActionEvent, button: Element) => {
      if (guardInvalidNumbers(button, authored, base)) return undefined
      return send({ component, name, context: read => resolveBindings(authored, base, read) })
    }
    return (
      <MwItemGroup aria-label={string(label, base)}>
        {rows(items, base).map((item, index) => {
          const action = isRecord(item) ? eventOf(item.action) : undefined
          // Its context as it was written, so that the bindings in it can be followed.
          const event = action && (eventOf(storedAction(stored, index)) ?? action)
          return (
            isRecord(item) && (
              <Row key={index} item={item} onPress={event && onAction && (button => press(event, button))} />
            )
          )
        })}
      </MwItemGroup>
    )
  }

function storedAction(stored: unknown, index: number): unknown {
  const item: unknown = Array.isArray(stored) ? stored[index] : undefined
  return isRecord(item) ? item.action : undefined
}

type RowProps = {
  readonly item: Readonly<Record<string, unknown>>
  readonly onPress: ((button: Element) => unknown) | undefined
}

function Row({ item, onPress }: RowProps) {
  const { title, description, meta, avatar, icon, badge, action, done } = item
  const media = isRecord(avatar)
    ? partAvatar(avatar)
    : typeof icon === 'string' && isIconName(icon) && <MwIcon name={icon} />
  return (
    <Item>
      {media && <MwItemMedia>{media}</MwItemMedia>}
      <MwItemContent>
        <MwItemTitle wrap>
          {textOf(title)}
          {partBadge(badge, 'small')}
        </MwItemTitle>
        {description !== undefined && <MwItemDescription wrap>{textOf(description)}</MwItemDescription>}
      </MwItemContent>
      {(meta !== undefined || isRecord(action) || isRecord(done)) && (
        <MwItemActions>
          {textOf(meta)}
          <RowAction
            label={isRecord(action) ? textOf(action.label) : undefined}
            title={textOf(title)}
            done={isRecord(done) ? textOf(done.label) : undefined}
            onPress={onPress}
          />
        </MwItemActions>
      )}
    </Item>
  )
}

type RowActionProps = Pick<RowProps, 'onPress'> & {
  readonly label: string | undefined
  readonly title: string | undefined
  readonly done: string | undefined
}

/** A button, and in its place what has come of it: the row keeps its width, and who pressed keeps their place. */
function RowAction({ label, title, done, onPress }: RowActionProps) {
  const wasPressed = useRef(false)
  const mark = useRef<HTMLSpanElement>(null)
  const isDone = done !== undefined
  useEffect(() => {
    if (isDone && wasPressed.current) mark.current?.focus()
  }, [isDone])
  return (
    <span {...stylex.props(styles.place)}>
      {label !== undefined && (
        <SmallButton
          aria-label={`${label} ${title}`}
          disabled={!onPress}
          className={isDone ? hidden : undefined}
          onClick={({ currentTarget }) => {
            wasPressed.current = true
            return onPress?.(currentTarget)
          }}
        >
          <MwButtonSpinner />
          {label}
        </SmallButton>
      )}
      {isDone && (
        <span ref={mark} tabIndex={-1} {...stylex.props(styles.done)}>
          <MwIcon name="check" size="small" />
          <Meta>{done}</Meta>
        </span>
      )}
    </span>
  )
}

const styles = stylex.create({
  place: { alignItems: 'center', display: 'inline-grid', justifyItems: 'end' },
  hidden: { gridArea: '1 / 1', visibility: 'hidden' },
  done: {
    alignItems: 'center',
    display: 'inline-flex',
    gap: spaceTokens.size1,
    gridArea: '1 / 1',
    outline: 'none',
    whiteSpace: 'nowrap',
  },
})
const { className: hidden } = stylex.props(styles.hidden)
