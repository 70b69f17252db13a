import * as stylex from '@stylexjs/stylex'
import { useMemo, type ReactNode } from 'react'
import { Button } from '#design/button/button.tsx'
import { hairlines } from '#design/styles/hairlines.ts'
import { colorTokens, spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { useHostStore } from '#src/host/host-stores.ts'
import { windowChrome, WindowChromeContext, type WindowChrome } from './window-chrome.ts'

/** Gives the screens in it the window's frame, and offers an update below them. */
export function UpdateBanner({ children }: { readonly children: ReactNode }) {
  const [shell] = useHostStore('shell')
  const chrome = useMemo(() => windowChrome(shell), [shell])
  const { update, updateStatus, onUpdate, onRetryUpdate } = chrome
  return (
    <WindowChromeContext value={chrome}>
      {children}
      {updateStatus && updateStatus.phase !== 'checking' && (
        <div role="status" {...stylex.props(hairlines.above, styles.strip)}>
          <Button
            variant="secondary"
            size="small"
            title={updateStatus.message}
            disabled={updateStatus.phase === 'downloading'}
            onClick={update === null ? onRetryUpdate : onUpdate}
          >
            {labelOf(update, updateStatus)}
          </Button>
        </div>
      )}
    </WindowChromeContext>
  )
}

function labelOf(update: string | null, status: NonNullable<WindowChrome['updateStatus']>): string {
  const { phase, kind, percent, message } = status
  if (update !== null) {
    return kind === 'reload' ? `Reload to update (${update})` : `Restart to update to harborloom ${update}`
  }
  if (phase === 'downloading') return percent === undefined ? 'Downloading update' : `Downloading update: ${percent}%`
  return message || 'Retry update'
}

const styles = stylex.create({
  strip: {
    backgroundColor: colorTokens.backgroundContent,
    display: 'flex',
    flexShrink: 0,
    justifyContent: 'center',
    padding: spaceTokens.size1_5,
  },
})
