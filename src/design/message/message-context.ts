import { createContext } from 'react'

/** "own": what the person wrote, at the end of the line. "labeled": what somebody else did, below a label. */
export type MessageVariant = 'default' | 'labeled' | 'own'

export const MessageVariantContext = createContext<MessageVariant>('default')

/** The parts that a part may stand in. */
export const InHeaderContext = createContext(false)
export const InLabelContext = createContext(false)
export const InBodyContext = createContext(false)
