import { MwMenuItem, MwMenuSeparator } from '#design/menus/menu.tsx'

type MoveItemsProps = {
  /** What moves the row up or down; nothing at the end. */
  readonly moveBy: (step: 1 | -1) => (() => void) | undefined
  /** Other items stand before them. */
  readonly separated?: boolean
}

export const MoveItems = ({ moveBy, separated }: MoveItemsProps) => (
  <>
    {separated && <MwMenuSeparator />}
    <MwMenuItem disabled={!moveBy(-1)} onSelect={() => moveBy(-1)?.()}>
      Move up
    </MwMenuItem>
    <MwMenuItem disabled={!moveBy(1)} onSelect={() => moveBy(1)?.()}>
      Move down
    </MwMenuItem>
  </>
)
