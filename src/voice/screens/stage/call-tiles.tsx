import * as stylex from '@stylexjs/stylex'
import { Children, type ComponentProps, createContext, type ReactNode, type Ref, use } from 'react'
import { MwIcon } from '#design/icons/icon.tsx'
import { joinClassNames } from '#design/styles/class-names.ts'
import { colorTokens, cornerTokens, motionTokens, spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { visuallyHidden } from '#design/type/text-styles.ts'
import { typography } from '#design/type/typography.ts'
import type { AvatarMember } from '#src/people/avatars/avatar-member.ts'
import { MemberAvatar } from '#src/people/avatars/member-avatar.tsx'

type CallTileLayout = 'grid' | 'trio'
const LayoutContext = createContext<CallTileLayout>('grid')

/** Shares the stage's middle out among the tiles. */
export function CallTileGrid({ className, children, ...rest }: ComponentProps<'div'>) {
  const count = Children.count(children)
  const { className: own } = stylex.props(styles.grid, columnsFor(count))
  return (
    <LayoutContext value={count === 3 ? 'trio' : 'grid'}>
      <div {...rest} className={joinClassNames(own, className)}>
        {children}
      </div>
    </LayoutContext>
  )
}

function columnsFor(count: number) {
  if (count < 2) return columns.one
  if (count > 4) return columns.many
  return [columns.two, columns.trio, columns.four][count - 2]
}

type TileState = {
  readonly muted?: boolean
  /** In the call without a microphone. */
  readonly listening?: boolean
  readonly ringing?: boolean
}
type CallTileProps = Omit<ComponentProps<'div'>, 'children'> &
  TileState & {
    readonly name: string
    readonly avatar: ReactNode
    /** "plain": only the avatar, for a tile that stands alone. */
    readonly variant?: 'default' | 'plain'
    /** The person's picture. */
    readonly children?: ReactNode
  }

/** Somebody in a call. `--level`, from 0 to 1, on its element shows how loud they are. */
export function CallTile(props: CallTileProps) {
  const { name, avatar, muted, listening, ringing, variant = 'default', className, children, ...rest } = props
  const layout = use(LayoutContext)
  const isPlain = variant === 'plain'
  const { className: own } = stylex.props(styles.tile, !isPlain && styles.framed, layout === 'trio' && styles.inTrio)
  return (
    <div role="group" aria-label={name} {...rest} className={joinClassNames(own, className)}>
      {children ? (
        <>
          {children}
          <span aria-hidden="true" {...stylex.props(styles.ring, styles.edge)} />
        </>
      ) : (
        <span {...stylex.props(styles.avatar)}>
          {avatar}
          <span aria-hidden="true" {...stylex.props(styles.ring, styles.around)} />
          {ringing && <span aria-hidden="true" {...stylex.props(styles.pulse)} />}
        </span>
      )}
      <span {...stylex.props(isPlain ? visuallyHidden : [typography.caption, styles.name])}>
        {muted && <MwIcon name="microphoneOff" size="small" {...stylex.props(styles.muted)} />}
        {!muted && listening && <MwIcon name="headphones" size="small" />}
        <span {...stylex.props(styles.line)}>{name}</span>
        {(muted || listening) && <span {...stylex.props(visuallyHidden)}>{muted ? 'muted' : 'listening'}</span>}
      </span>
    </div>
  )
}

type CallMemberTileProps = TileState & {
  readonly member: AvatarMember
  readonly video?: ReactNode
  readonly tileRef?: Ref<HTMLDivElement>
  readonly plain?: boolean
  /** The tile shows their screen. */
  readonly screen?: boolean
}

export const CallMemberTile = ({ member, video, tileRef, plain, screen, ...state }: CallMemberTileProps) => (
  <CallTile
    {...state}
    ref={tileRef}
    name={screen ? `${member.name}'s screen` : member.name}
    avatar={<MemberAvatar member={{ ...member, online: false }} size="call" style={FILLING} />}
    variant={plain ? 'plain' : 'default'}
  >
    {video}
  </CallTile>
)

const FILLING = { height: '100%', width: '100%' }

const NARROW = '@container call-stage (width <= 30rem)'
/** Too low for an avatar that is large enough to see a ring around it. */
const LOW = '@container (height < 7rem)'
const CALM = '@media (prefers-reduced-motion: reduce)'
const RING_WIDTH = '1.5px'
const TWO = 'repeat(2, minmax(0, 1fr))'
const THREE = 'repeat(3, minmax(0, 1fr))'

const pulse = stylex.keyframes({ from: { opacity: 1, scale: 1 }, to: { opacity: 0, scale: 1.45 } })

const columns = stylex.create({
  one: { gridTemplateColumns: 'minmax(0, 1fr)' },
  two: { gridTemplateColumns: { default: TWO, [NARROW]: 'minmax(0, 1fr)' } },
  trio: { gridTemplateColumns: 'repeat(4, minmax(0, 1fr))' },
  four: { gridTemplateColumns: TWO },
  many: { gridTemplateColumns: { default: THREE, [NARROW]: TWO } },
})

const styles = stylex.create({
  grid: {
    display: 'grid',
    gap: spaceTokens.size2,
    gridAutoRows: 'minmax(0, 1fr)',
    height: '100%',
    width: '100%',
  },
  tile: {
    alignItems: 'center',
    display: 'flex',
    justifyContent: 'center',
    minHeight: 0,
    minWidth: 0,
    position: 'relative',
  },
  framed: {
    backgroundColor: colorTokens.backgroundNeutralTint,
    borderRadius: cornerTokens.cornerExtraLarge,
    containerType: 'size',
    overflow: 'clip',
  },
  inTrio: { gridColumn: { default: 'span 2', ':is(:nth-child(3))': '2 / span 2' } },
  avatar: {
    aspectRatio: '1',
    borderRadius: cornerTokens.cornerFull,
    display: 'flex',
    position: { default: 'relative', [LOW]: 'static' }, // its ring then goes along the tile's edge
    // The name below it needs room too. Around a plain tile the stage's middle counts.
    width: 'min(40cqmin, 100cqh - 5rem, 6rem)',
  },
  ring: {
    borderRadius: 'inherit',
    inset: 0,
    opacity: 'var(--level, 0)',
    outlineColor: colorTokens.backgroundPresenceVivid,
    outlineStyle: 'solid',
    outlineWidth: RING_WIDTH,
    pointerEvents: 'none',
    position: 'absolute',
    transitionDuration: { default: 'calc(120ms * var(--mw-motion-scale, 1))', [CALM]: '0s' },
    transitionProperty: 'opacity',
    transitionTimingFunction: motionTokens.easingStandard,
  },
  edge: { outlineOffset: '-1.5px' },
  around: {
    borderRadius: { default: 'inherit', [LOW]: cornerTokens.cornerExtraLarge },
    outlineOffset: { default: '1.5px', [LOW]: '-1.5px' },
  },
  pulse: {
    animationDuration: '2s',
    animationIterationCount: 'infinite',
    animationName: { default: pulse, [CALM]: 'none' },
    borderRadius: 'inherit',
    inset: 0,
    outlineColor: colorTokens.backgroundPresenceVivid,
    outlineOffset: '1.5px',
    outlineStyle: 'solid',
    outlineWidth: RING_WIDTH,
    position: 'absolute',
  },
  name: {
    alignItems: 'center',
    backgroundColor: colorTokens.backgroundPanel,
    borderRadius: cornerTokens.cornerMedium,
    display: 'flex',
    gap: spaceTokens.size1,
    insetBlockEnd: spaceTokens.size2,
    insetInlineStart: spaceTokens.size2,
    maxWidth: `calc(100% - 2 * ${spaceTokens.size2})`,
    paddingBlock: spaceTokens.size0_5,
    paddingInline: spaceTokens.size2,
    position: 'absolute',
  },
  line: { minWidth: 0, overflow: 'hidden', textOverflow: 'ellipsis', whiteSpace: 'nowrap' },
  muted: { color: colorTokens.textDestructive },
})
