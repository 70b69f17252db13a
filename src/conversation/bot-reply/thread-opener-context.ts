import { createContext } from 'react'

type ThreadOpener = (title: string) => (() => void) | undefined

/** Gives what opens the thread of this title. A project fills it in; elsewhere started threads can't be opened. */
export const ThreadOpenerContext = createContext<ThreadOpener | undefined>(undefined)
