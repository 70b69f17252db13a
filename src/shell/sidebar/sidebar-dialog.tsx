import * as stylex from '@stylexjs/stylex'
import type { ReactNode } from 'react'
import { Dialog } from '#design/overlays/dialog.tsx'
import { dimensionTokens, spaceTokens } from '#design/tokens/tokens.stylex.ts'

type SidebarDialogProps = { readonly open: boolean; readonly onClose: () => void; readonly children: ReactNode }

/** Holds the sidebar where the window has no room for it beside the screen. */
export const SidebarDialog = ({ open, onClose, children }: SidebarDialogProps) => (
  <Dialog
    open={open}
    onOpenChange={isOpen => !isOpen && onClose()}
    flush
    aria-label="Channels"
    {...stylex.props(styles.sheet)}
  >
    {children}
  </Dialog>
)

const styles = stylex.create({
  sheet: {
    height: `calc(100dvh - var(--window-bar-h, 0px) - ${spaceTokens.size4})`,
    insetInlineEnd: 'auto',
    insetInlineStart: spaceTokens.size2,
    marginInline: 0,
    maxHeight: 'none',
    width: `min(${dimensionTokens.widthSidebarMaximum}, 100dvw - ${spaceTokens.size8})`,
  },
})
