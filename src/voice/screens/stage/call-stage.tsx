import * as stylex from '@stylexjs/stylex'
import type { ComponentProps, ReactNode } from 'react'
import { Button } from '#design/button/button.tsx'
import { MwIcon } from '#design/icons/icon.tsx'
import { joinClassNames } from '#design/styles/class-names.ts'
import { colorTokens, cornerTokens, spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { Text } from '#design/type/text.tsx'
import { CallControls, type CallControlsSpec } from './call-controls.tsx'

export type ScreenShareEntry = {
  /** Of the person who shares. */
  readonly id: string
  readonly name: string
  readonly own: boolean
}

type CallStageProps = Omit<ComponentProps<'section'>, 'controls'> & {
  readonly shares?: readonly ScreenShareEntry[]
  readonly onWatch?: (userId: string) => void
  readonly controls: CallControlsSpec
  /** What the middle shows. */
  readonly children?: ReactNode
}

/** Where a call is shown. Pictures look best on dark, so it is dark in every theme. */
export const CallStage = ({ shares = [], onWatch, controls, className, children, ...rest }: CallStageProps) => (
  <section aria-label="Call" {...rest} className={joinClassNames(stage, className)}>
    {onWatch && <ScreenShareList shares={shares} onWatch={onWatch} />}
    <div {...stylex.props(styles.middle)}>{children}</div>
    <CallControls {...controls} />
  </section>
)

type ScreenShareListProps = Required<Pick<CallStageProps, 'shares' | 'onWatch'>>

export const ScreenShareList = ({ shares, onWatch }: ScreenShareListProps) =>
  shares.length > 0 && (
    <ul aria-label="Screen shares" {...stylex.props(styles.shares)}>
      {shares.map(({ id, name, own }) => (
        <ScreenShareItem
          key={id}
          action={
            <Button
              variant="secondary"
              size="small"
              aria-label={own ? 'Preview your screen share' : `Watch ${name}'s screen`}
              onClick={() => onWatch(id)}
            >
              {own ? 'Preview' : 'Watch'}
            </Button>
          }
        >
          {own ? (
            "You're sharing your screen"
          ) : (
            <>
              <b>{name}</b> is sharing their screen
            </>
          )}
        </ScreenShareItem>
      ))}
    </ul>
  )

type ScreenShareItemProps = ComponentProps<'li'> & { readonly action: ReactNode }

export const ScreenShareItem = ({ action, className, children, ...rest }: ScreenShareItemProps) => (
  <li {...rest} className={joinClassNames(share, className)}>
    <MwIcon name="screenShare" />
    <Text {...stylex.props(styles.line)}>{children}</Text>
    {action}
  </li>
)

const styles = stylex.create({
  stage: {
    backgroundColor: colorTokens.backgroundPage,
    color: colorTokens.textDefault,
    colorScheme: 'dark',
    display: 'flex',
    flexBasis: 0,
    flexDirection: 'column',
    flexGrow: 1,
    gap: spaceTokens.size4,
    minHeight: 0,
    minWidth: 0,
    padding: spaceTokens.size4,
  },
  middle: {
    alignItems: 'center',
    containerName: 'call-stage',
    containerType: 'size',
    display: 'flex',
    flexBasis: 0,
    flexDirection: 'column',
    flexGrow: 1,
    gap: spaceTokens.size2,
    justifyContent: 'center',
    minHeight: 0,
    textAlign: 'center',
  },
  shares: { display: 'grid', gap: spaceTokens.size1, listStyle: 'none', margin: 0, padding: 0 },
  share: {
    alignItems: 'center',
    backgroundColor: colorTokens.backgroundNeutralTint,
    borderRadius: cornerTokens.cornerLarge,
    display: 'flex',
    gap: spaceTokens.size2,
    minWidth: 0,
    paddingBlock: spaceTokens.size1,
    paddingInline: `${spaceTokens.size3} ${spaceTokens.size1}`,
  },
  line: { flexGrow: 1, overflow: 'hidden', textOverflow: 'ellipsis', whiteSpace: 'nowrap' },
})
const { className: stage } = stylex.props(styles.stage)
const { className: share } = stylex.props(styles.share)
