import { useSyncExternalStore } from 'react'
import { type PanelName, panelWidth, panelWidths } from '../workspace/panel-widths.ts'

/** What stays for the conversation, in CSS pixels: beside the sidebar alone, and beside further panels. */
const ROOM_BESIDE_SIDEBAR = 880
const ROOM_BESIDE_PANELS = 680

export type PanelSize = { readonly width: number; readonly min: number; readonly max: number }

/** How wide the panels are in a window, and how wide each can be made. */
export function panelSizes(
  windowWidth: number,
  stored: Readonly<Record<string, number>>,
  isSidebarOpen: boolean,
): Readonly<Record<PanelName, PanelSize>> {
  const sizeOf = (name: PanelName, room: number): PanelSize => {
    const { min, max } = panelWidths[name]
    const most = Math.min(max, Math.max(min, room))
    return { width: Math.min(panelWidth(name, stored), most), min, max: most }
  }
  const navigation = sizeOf('navigation', windowWidth - ROOM_BESIDE_SIDEBAR)
  const room = windowWidth - (isSidebarOpen ? navigation.width : 0) - ROOM_BESIDE_PANELS
  return { navigation, members: sizeOf('members', room), side: sizeOf('side', room) }
}

export const useWindowWidth = (): number => useSyncExternalStore(followWidth, () => window.innerWidth)

function followWidth(listener: () => void) {
  window.addEventListener('resize', listener)
  return () => window.removeEventListener('resize', listener)
}
