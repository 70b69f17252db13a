import { type ComponentProps, createContext, useContext } from 'react'
import * as stylex from '@stylexjs/stylex'
import { TabsIndicator, TabsList, TabsPanel, TabsRoot, TabsTab } from '#kit/controls/tabs/tabs-parts.tsx'
import { type AnyRef, combineRefs } from '#kit/core/react/combine-refs.ts'
import { mergeClassName } from '../styles/class-names.ts'
import { focusStyles } from '../styles/focus-styles.ts'
import { styled } from '../styles/styled.tsx'
import { typography } from '../type/typography.ts'
import { indicators, lists, roots, tabStyles } from './tabs-styles.ts'
import { watchTabsList } from './watch-tabs-list.ts'

type TabsProps = ComponentProps<typeof TabsRoot> & {
  /** Between the tabs and the panel. */
  readonly gap?: 2 | 4
  readonly flush?: boolean
}

/** One panel at a time, chosen by its tab. */
export function Tabs({ gap = 2, flush = false, className, ...rest }: TabsProps) {
  const { className: own } = stylex.props(typography.body, roots.tabs, gap === 4 && roots.wide, flush && roots.flush)
  return <TabsRoot {...rest} className={mergeClassName(own, className)} />
}

type Look = {
  readonly variant: 'segmented' | 'underline'
  readonly size: 'medium' | 'small'
  /** The tabs share the whole width. */
  readonly fill: boolean
}
const LookContext = createContext<Look>({ variant: 'segmented', size: 'medium', fill: false })

type ListProps = ComponentProps<typeof TabsList> &
  Partial<Look> & {
    /** The indicator goes to the tab under the pointer. */
    readonly followHover?: boolean
  }

/** A strip of tabs. It scrolls where it is too narrow for them, with the selected one in view. */
export function MwTabsList(props: ListProps) {
  const { variant = 'segmented', size = 'medium', fill = false, followHover = false, ...list } = props
  const { className, children, ref, ...rest } = list
  const look = { variant, size, fill: fill && variant === 'segmented' }
  const own = stylex.props(lists.strip, lists[variant], size === 'small' && lists.small, look.fill && lists.filled)
  const indicator = <Indicator variant={variant} followHover={followHover} />
  return (
    <LookContext value={look}>
      <TabsList
        {...rest}
        ref={ref ? (combineRefs(watchTabsList as AnyRef, ref) as typeof ref) : watchTabsList}
        className={mergeClassName(own.className, className)}
      >
        {typeof children === 'function' ? (
          state => (
            <>
              {indicator}
              {children(state)}
            </>
          )
        ) : (
          <>
            {indicator}
            {children}
          </>
        )}
      </TabsList>
    </LookContext>
  )
}

type IndicatorProps = Pick<Look, 'variant'> & { readonly followHover: boolean }

function Indicator({ variant, followHover }: IndicatorProps) {
  const moves = followHover ? indicators.always : indicators.afterPress
  return <TabsIndicator followHover={followHover} {...stylex.props(indicators.indicator, indicators[variant], moves)} />
}

export function MwTabsTab({ className, ...rest }: ComponentProps<typeof TabsTab>) {
  const { variant, fill } = useContext(LookContext)
  const { className: own } = stylex.props(
    typography.label,
    focusStyles.ring,
    tabStyles.tab,
    variant === 'underline' && tabStyles.underline,
    fill && tabStyles.filled,
  )
  return <TabsTab {...rest} className={mergeClassName(own, className)} />
}

export const MwTabsPanel = styled(TabsPanel, () => stylex.props(focusStyles.ring, roots.panel))
