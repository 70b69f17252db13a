import { createContext } from 'react'

/** What an avatar tells the parts inside it. */
export const AvatarContext = createContext({ isWorking: false, isFilling: false })
