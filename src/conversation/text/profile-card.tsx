import { createContext, type ReactNode } from 'react'

type Cards = (name: string) => ReactNode

const ProfileCards = createContext<Cards | undefined>(undefined)

/** Gives the mentions below it a card for each name; nothing where there is none. */
export function ProfileCardProvider({ card, children }: { readonly card: Cards; readonly children: ReactNode }) {
  return <ProfileCards value={card}>{children}</ProfileCards>
}
