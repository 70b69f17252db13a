import { Children, isValidElement, type ReactNode } from 'react'

/** Gives every run of text between other children an element of its own. Without text the children stay as they are. */
export function wrapTextRuns(children: ReactNode, wrap: (text: string, key: string) => ReactNode): ReactNode {
  const list = Children.toArray(children)
  if (!list.some(isText)) return children
  const wrapped: ReactNode[] = []
  let run = ''
  const endRun = () => {
    if (run) wrapped.push(wrap(run, `text-${wrapped.length}`))
    run = ''
  }
  for (const child of list) {
    if (isText(child)) {
      run += child
      continue
    }
    endRun()
    if (isValidElement(child)) wrapped.push(child)
  }
  endRun()
  return wrapped
}

const isText = (child: ReactNode): child is string | number => typeof child === 'string' || typeof child === 'number'
