import { defineWindow } from '../../runtime/windows.ts'
import { TITLE_BAR_HEIGHT } from './title-bar.ts'

export const window = defineWindow({
  width: 1280,
  height: 820,
  minWidth: 480,
  minHeight: 500,
  rememberBounds: true,
  title: 'harborloom',
  titleBarStyle: 'hidden',
  // The system draws the window's buttons over the page.
  ...(process.platform !== 'darwin' && { titleBarOverlay: { height: TITLE_BAR_HEIGHT } }),
})
