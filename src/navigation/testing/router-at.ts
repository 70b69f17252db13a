import { createMemoryHistory, createRootRoute, createRoute, createRouter } from '@tanstack/react-router'
import { parseSearch, stringifySearch } from '../route-search.ts'

/**
 * A router without screens. `<RouterContextProvider router={routerAt('/')}>` around what a test renders gives it an
 * address, and `router.state.location` tells where it went.
 */
export function routerAt(path: string) {
  const root = createRootRoute()
  return createRouter({
    routeTree: root.addChildren([createRoute({ getParentRoute: () => root, path: '$' })]),
    history: createMemoryHistory({ initialEntries: [path] }),
    parseSearch,
    stringifySearch,
  })
}
