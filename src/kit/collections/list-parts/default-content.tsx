import {
  type ComponentType,
  createContext,
  isValidElement,
  type ReactNode,
  useCallback,
  useContext,
  useLayoutEffect,
  useState,
} from 'react'

const Registration = createContext<(() => () => void) | undefined>(undefined)

type Props = {
  readonly children: ReactNode
  readonly content: ComponentType
  /** Whether there is anything that a content would show by itself. */
  readonly wanted: boolean
}

/** Renders a popup's content after the children, unless the page has one among them. */
export function DefaultContent({ children, content: Content, wanted }: Props) {
  const [contents, setContents] = useState(0)
  const register = useCallback(() => {
    setContents(count => count + 1)
    return () => setContents(count => count - 1)
  }, [])
  return (
    <>
      <Registration value={register}>{children}</Registration>
      {wanted && contents === 0 && !holds(children, Content) && <Content />}
    </>
  )
}

/** Tells the root around a content that the page renders it. */
export function useContentRegistration() {
  const register = useContext(Registration)
  useLayoutEffect(() => register?.(), [register])
}

/** Spares the page a content that only goes away again. */
function holds(node: ReactNode, type: ComponentType): boolean {
  if (Array.isArray(node)) return node.some(each => holds(each as ReactNode, type))
  return isValidElement<{ children?: ReactNode }>(node) && (node.type === type || holds(node.props.children, type))
}
