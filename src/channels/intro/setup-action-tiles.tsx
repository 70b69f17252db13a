import * as stylex from '@stylexjs/stylex'
import { useId } from 'react'
import { type IconName, MwIcon } from '#design/icons/icon.tsx'
import { Item, MwItemContent, MwItemDescription, MwItemMedia, MwItemTitle } from '#design/items/item.tsx'
import { MwGrid } from '#design/layout/stacks.tsx'
import { afterSteps, entrances } from '#design/motion/entrances.ts'
import { colorTokens, motionTokens } from '#design/tokens/tokens.stylex.ts'
import { ButtonRoot } from '#kit/controls/button/button-root.tsx'

export type SetupAction = {
  readonly icon: IconName
  readonly title: string
  readonly body: string
  readonly onClick: () => void
  readonly done?: boolean
}

/** So many steps lie between one tile and the next coming in. */
const TILE_STEPS = 3

type TilesProps = {
  readonly actions: readonly SetupAction[]
  /** Steps before the first tile comes in. */
  readonly delay?: number
}

/** Things to begin with, each a press away. */
export function SetupActionTiles({ actions, delay = 0 }: TilesProps) {
  const id = useId()
  return (
    <MwGrid tile="large" gap={3}>
      {actions.map(({ icon, title, body, onClick, done = false }, index) => (
        <Item
          key={title}
          variant="outline"
          interactive
          render={
            <ButtonRoot
              aria-label={done ? `${title}, done` : title}
              aria-describedby={`${id}-${index}`}
              onClick={onClick}
            />
          }
          {...stylex.props(styles.tile, entrances.rise, afterSteps(delay + index * TILE_STEPS))}
        >
          <MwItemMedia variant="icon" size="tall">
            <MwIcon name={icon} />
          </MwItemMedia>
          <MwItemContent>
            <MwItemTitle>
              {title}
              {done && (
                <span role="img" aria-label="Done" {...stylex.props(styles.done, entrances.scaleIn)}>
                  <MwIcon name="check" size="small" />
                </span>
              )}
            </MwItemTitle>
            <MwItemDescription id={`${id}-${index}`} wrap>
              {body}
            </MwItemDescription>
          </MwItemContent>
        </Item>
      ))}
    </MwGrid>
  )
}

const styles = stylex.create({
  tile: {
    scale: { default: null, ':is(:active)': 0.98 },
    textAlign: 'start',
    transitionDuration: motionTokens.durationFast,
    transitionProperty: 'scale, background-color, border-color',
  },
  done: { color: colorTokens.textSuccess, display: 'inline-flex' },
})
