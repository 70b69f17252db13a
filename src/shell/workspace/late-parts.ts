import { lateScreen } from '#design/states/late-screen.tsx'

// What the workspace's layout shows only now and then.

export const SearchScreen = lateScreen(async () => (await import('./search-screen.tsx')).SearchScreen)
export const InboxButton = lateScreen(async () => (await import('./inbox-button.tsx')).InboxButton)
