import { type ReactElement, type ReactNode, Suspense } from 'react'
import { ContextMenu } from '../place-menus/late-menus.ts'

type RowContextMenuProps = {
  /** What the row is called. */
  readonly label: string
  readonly menu?: ReactNode
  readonly children: ReactElement
}

/** Gives a row its menu, which a right click opens. A row without one stays as it is. */
export const RowContextMenu = ({ label, menu, children }: RowContextMenuProps) =>
  menu ? (
    <Suspense fallback={children}>
      <ContextMenu label={label} menu={menu}>
        {children}
      </ContextMenu>
    </Suspense>
  ) : (
    children
  )
