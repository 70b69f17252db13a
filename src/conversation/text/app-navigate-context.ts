import { createContext } from 'react'

/** Goes to a path of the application. Without a value its links open as any other link does. */
export const AppNavigateContext = createContext<((path: string) => void) | undefined>(undefined)
