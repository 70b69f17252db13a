import * as stylex from '@stylexjs/stylex'
import { Suspense, useEffect, useEffectEvent } from 'react'
import { Outlet, useRouter } from '@tanstack/react-router'
import { ErrorScreen } from '#design/states/error-screen.tsx'
import { SessionWaitScreen } from '#design/states/session-wait-screen.tsx'
import { Shield } from '#design/states/shield.tsx'
import { dimensionTokens, spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { accountRecords } from '#modules/account/records.ts'
import {
  currentProfileId,
  setUnauthorizedHandler,
  takeTypedName,
  toastFailure,
  useHydrating,
  useSignedOut,
} from '#src/backend/backend.ts'
import { ModulesLive } from '#src/backend/modules/modules-live.tsx'
import { settleCommand } from '#src/backend/modules/settle-command.ts'
import { AppNavigateContext } from '#src/conversation/text/app-navigate-context.ts'
import { getHost } from '#src/host/host.ts'
import { isMac } from '#src/host/platform.ts'
import { HostCommandListener } from '#src/host/host-command-listener.tsx'
import { usePreferences } from '#src/host/preferences/preferences.ts'
import { startAnalytics } from '#src/host/reporting/analytics.ts'
import { installErrorHooks } from '#src/host/reporting/client-errors.ts'
import { fetchTelemetryConfig } from '#src/host/reporting/telemetry-config.ts'
import { useMountEffect } from '#src/lib/use-effects.ts'
import { useNavigateTo, usePathname } from '#src/navigation/navigation.ts'
import { closeSettings, keepSettings, useSettingsLocation } from '#src/navigation/settings-location.ts'
import { useRecords } from '#src/records/records-binding.tsx'
import { AppLoadingScreen } from '../frame/app-loading-screen.tsx'
import { isInWorkspace } from '../place/is-in-workspace.ts'
import { askSignInNext, SignInGate } from '../signing-in/sign-in-gate.tsx'
import { lateScreen } from '#design/states/late-screen.tsx'
import { WarmersConnection } from './warmers-connection.tsx'
import { WindowCall } from './workspace-screens.ts'

/** There are no notices before there is anything else. */
const MwToastViewport = lateScreen(async () => (await import('#design/overlays/toast-viewport.tsx')).MwToastViewport)
const BotScreenOverlay = lateScreen(
  async () => (await import('#src/agent/walks/bot-screen-overlay.tsx')).BotScreenOverlay,
)
const BotScreenSessionsRunner = lateScreen(
  async () => (await import('#src/agent/walks/bot-screen-sessions-runner.tsx')).BotScreenSessionsRunner,
)

/** Shows the screens to whoever is signed in, and lets everybody else in first. */
export function RootLayout() {
  const isSignedOut = useSignedOut()
  const isHydrating = useHydrating()
  const navigateTo = useNavigateTo()
  useMountEffect(installErrorHooks)
  useSignedOutRoute()
  useSettingsPlace(isSignedOut)
  useReducedMotion()
  useEffect(() => {
    if (isSignedOut !== undefined) void startAnalytics(!isSignedOut, fetchTelemetryConfig)
  }, [isSignedOut])

  return (
    <AppNavigateContext value={navigateTo}>
      <HostCommandListener />
      {isSignedOut === undefined && !isHydrating && <SessionWaitScreen />}
      {isSignedOut === true && <SignInGate />}
      <Suspense>
        <MwToastViewport side="top" align="center" className={notices} />
      </Suspense>
      {isSignedOut === false && (
        <ModulesLive>
          <TypedName />
          <WarmersConnection />
          <Suspense fallback={<AppLoadingScreen />}>
            <WindowCall>
              <Shield fallback={<ErrorScreen onReload={() => location.reload()} />}>
                <Suspense fallback={<AppLoadingScreen />}>
                  <Outlet />
                </Suspense>
              </Shield>
            </WindowCall>
          </Suspense>
          <Shield fallback={null}>
            <Suspense>
              <BotScreenOverlay />
              <BotScreenSessionsRunner />
            </Suspense>
          </Shield>
        </ModulesLive>
      )}
    </AppNavigateContext>
  )
}

/** An invitation survives signing in. */
const KEEPS_ADDRESS = /^\/(?:invite|join|bot)\//

/** Leads back to the start when the session ends. */
function useSignedOutRoute() {
  const pathname = usePathname()
  const navigateTo = useNavigateTo()
  const leave = useEffectEvent(({ askSignIn }: { readonly askSignIn: boolean }) => {
    if (askSignIn) askSignInNext()
    void getHost()?.account.me() // by asking, the main process learns that the session is over
    if (!KEEPS_ADDRESS.test(pathname)) navigateTo('/', { replace: true })
  })
  useEffect(() => {
    setUnauthorizedHandler(notice => leave(notice))
    return () => setUnauthorizedHandler(undefined)
  }, [])
}

/** The settings stand in the workspace, so whoever asks for them elsewhere is led there. Nobody takes over another's. */
function useSettingsPlace(isSignedOut: boolean | undefined) {
  const router = useRouter()
  const isAway = !isInWorkspace(router, usePathname())
  const isOpen = useSettingsLocation() !== undefined
  useEffect(() => {
    if (isSignedOut && isOpen) closeSettings()
  }, [isSignedOut, isOpen])
  useEffect(() => {
    if (isOpen && isAway && isSignedOut === false) void router.navigate({ to: '/', search: keepSettings })
  }, [isOpen, isAway, isSignedOut, router])
}

function useReducedMotion() {
  const { reduceMotion } = usePreferences()
  useEffect(() => void document.documentElement.classList.toggle('reduce-motion', reduceMotion), [reduceMotion])
}

/** Gives a new account the name that was typed when it was made. */
function TypedName() {
  const { commands } = useRecords(accountRecords)
  useMountEffect(() => {
    const [id, displayName] = [currentProfileId(), takeTypedName()]
    if (id && displayName) void toastFailure(settleCommand(commands.setProfile({ id, displayName })))
  })
  return null
}

const styles = stylex.create({
  notices: {
    insetBlockStart: `calc(${dimensionTokens.heightPaneHeader} + ${spaceTokens.size2} + var(--banner-h, 0px))`,
  },
  belowTitleBar: { marginBlockStart: dimensionTokens.heightTitleBar },
})

const { className: notices } = stylex.props(styles.notices, !isMac && styles.belowTitleBar)
