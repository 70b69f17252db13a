import { useState } from 'react'
import {
  createBrowserHistory,
  createHashHistory,
  createRouter,
  RouterProvider,
  type RouterHistory,
} from '@tanstack/react-router'
import { isAgentSource } from '#kit/core/state/change-source.ts'
import { joinScreenCall } from '#src/lib/asked-first.ts'
import { fieldInUse, WOULD_DISTURB } from '#src/lib/kept-field.ts'
import { parseSearch, stringifySearch } from '#src/navigation/route-search.ts'
import { attachSettingsRouter } from '#src/navigation/settings-location.ts'
import { historyMode } from './history-mode.ts'
import { NotFoundScreen, RouteErrorScreen } from './route-screens.tsx'
import { routeTree } from './route-tree.ts'
import { routerWarmers, type Warmers } from './router-warmers.ts'

export type RouterOptions = Partial<Warmers> & {
  readonly history?: RouterHistory
  readonly basepath?: string
}

/** The page's one router. From now on the place in the settings stands in its address. */
export function createAppRouter({ history, basepath, ...warmers }: RouterOptions = {}) {
  const mode = historyMode(location)
  const router = createRouter({
    routeTree,
    history: history ?? (mode.mode === 'browser' ? createBrowserHistory() : createHashHistory()),
    basepath: basepath ?? (history ? '/' : (mode.basepath ?? '/')),
    context: routerWarmers(warmers),
    parseSearch,
    stringifySearch,
    defaultPreload: 'intent',
    defaultPreloadStaleTime: 0,
    defaultStructuralSharing: true,
    defaultErrorComponent: RouteErrorScreen,
    defaultNotFoundComponent: NotFoundScreen,
  })
  const { commitLocation } = router
  router.commitLocation = async next => {
    const leadsAway = !next.replace && next.pathname !== router.latestLocation.pathname
    if (!leadsAway || !isAgentSource() || !fieldInUse()) return commitLocation(next)
    // The agent's step fails with it.
    await joinScreenCall(true, () => Promise.reject(new Error(WOULD_DISTURB))).catch(() => {})
  }
  attachSettingsRouter(router)
  return router
}

export type AppRouter = ReturnType<typeof createAppRouter>

declare module '@tanstack/react-router' {
  interface Register {
    router: AppRouter
  }
}

export function AppRouterView({ router }: { readonly router?: AppRouter }) {
  const [own] = useState(() => router ?? createAppRouter())
  return <RouterProvider router={own} />
}
