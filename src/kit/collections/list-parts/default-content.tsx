import { createContext, type ReactNode, useCallback, useContext, useLayoutEffect, useState } from 'react'

const Registration = createContext<(() => () => void) | undefined>(undefined)

type Props = {
  readonly children: ReactNode
  /** The content that the component has by itself, if any. */
  readonly fallback: ReactNode
}

/** Renders a component's own content after the children, unless the page has one among them. */
export function DefaultContent({ children, fallback }: Props) {
  /** How many contents the page has: not known until the children are there. */
  const [contents, setContents] = useState<number>()
  const register = useCallback(() => {
    setContents((count = 0) => count + 1)
    return () => setContents(count => count && count - 1)
  }, [])
  const isWanted = Boolean(fallback)
  useLayoutEffect(() => {
    if (!isWanted) return undefined
    setContents((count = 0) => count)
    // While all of this is hidden the contents count as unknown, not as gone.
    return () => setContents(undefined)
  }, [isWanted])
  return (
    <>
      <Registration value={isWanted ? register : undefined}>{children}</Registration>
      {contents === 0 && <Registration value={undefined}>{fallback}</Registration>}
    </>
  )
}

/** Tells the root around a content that the page renders it. */
export function useContentRegistration() {
  const register = useContext(Registration)
  useLayoutEffect(() => register?.(), [register])
}
