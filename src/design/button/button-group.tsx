import * as stylex from '@stylexjs/stylex'
import { createContext, type ComponentProps } from 'react'
import { joinClassNames } from '../styles/class-names.ts'

/** Whether a button is joined to its neighbours. */
export const ButtonGroupContext = createContext(false)

/** Joins the buttons in it into one shape. */
export function MwButtonGroup({ className, ...rest }: ComponentProps<'div'>) {
  const { className: own } = stylex.props(styles.group)
  return (
    <ButtonGroupContext value={true}>
      <div role="group" {...rest} className={joinClassNames(own, className)} />
    </ButtonGroupContext>
  )
}

const styles = stylex.create({ group: { alignItems: 'stretch', display: 'inline-flex', minWidth: 0 } })
