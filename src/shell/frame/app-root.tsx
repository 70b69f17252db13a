import { useEffect } from 'react'
import { openSettings } from '#src/navigation/settings-location.ts'
import { commands } from '#src/host/host-commands.ts'
import { useHostStore } from '#src/host/host-stores.ts'
import { getHost } from '#src/host/host.ts'
import { isMac } from '#src/host/platform.ts'
import { useSettingsState } from '#src/host/preferences/settings-adapter.ts'
import { AppRouterView } from '../routes/app-router.tsx'
import { ErrorScreen } from '#design/states/error-screen.tsx'
import { LoadingScreen } from '#design/states/loading-screen.tsx'
import { AppFrame } from './app-frame.tsx'
import { TitleBar } from './title-bar.tsx'
import { UpdateBanner } from './update-banner.tsx'

/** The window's frame, and the screens in it as soon as the person's settings are known. */
export function AppRoot() {
  const [shell] = useHostStore('shell')
  const link = shell?.link ?? null
  useEffect(() => commands.setLink(link), [link])

  return (
    <>
      {!isMac && (
        <TitleBar
          canGoBack={shell?.canGoBack}
          canGoForward={shell?.canGoForward}
          unread={shell?.unread}
          onBack={() => history.back()}
          onForward={() => history.forward()}
          onSettings={() => openSettings()}
        />
      )}
      <UpdateBanner>{framedScreens}</UpdateBanner>
    </>
  )
}

/** Always the same element, so that news of the window doesn't draw the screens again. */
const framedScreens = (
  <AppFrame flush={isMac}>
    <Screens />
  </AppFrame>
)

function Screens() {
  const state = useSettingsState()
  // A browser has no settings to wait for.
  if (state === 'ready' || !getHost()) {
    return <AppRouterView />
  }
  if (state === 'failed') return <ErrorScreen onReload={() => location.reload()} />
  return <LoadingScreen />
}
