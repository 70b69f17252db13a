import { useState } from 'react'
import { useMediaQuery } from '#src/backend/page-state.ts'

/** The list beside what is read. A narrow window has room for one of them, and begins with what is read. */
export function useListPane(chosenId: string | undefined) {
  const isNarrow = useMediaQuery('(max-width: 48rem)')
  const [isBeside, setIsBeside] = useState(true)
  const [isAlone, setIsAlone] = useState(false)
  const [knownId, setKnownId] = useState(chosenId)
  // Also the way back chooses, and who is followed.
  if (chosenId !== knownId) {
    setKnownId(chosenId)
    setIsAlone(false)
  }
  return {
    isOpen: isNarrow ? isAlone : isBeside,
    /** For the list: alone, it has taken the button's place, and the keys go on in it at what is being read. */
    ref: isNarrow ? focusChosen : undefined,
    toggle: () => (isNarrow ? setIsAlone : setIsBeside)(open => !open),
    /** Something was chosen in it, if only what was read before. */
    onChosen: () => setIsAlone(false),
  }
}

const focusChosen = (list: Element | null) => list?.querySelector<HTMLElement>('[aria-current]')?.focus()
