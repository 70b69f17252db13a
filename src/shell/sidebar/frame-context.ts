import { createContext } from 'react'
import type { PeopleProps } from '../people/people-props.ts'

/** What the parts in the screens' headers need of the frame. */
type Frame = {
  readonly people: PeopleProps
  /** Without room for a sidebar, which opens in a dialog. */
  readonly isNarrow: boolean
  readonly openSidebar: () => void
  /** Something in the inbox waits for the person. */
  readonly isCalled: boolean
  readonly project: boolean
  readonly showsMembers: boolean
  readonly onShowMembers: (show: boolean) => void
}

export const FrameContext = createContext<Frame | undefined>(undefined)
