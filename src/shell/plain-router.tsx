import { createHashHistory, createRootRoute, createRouter } from '@tanstack/react-router'
import { PlainPage } from './plain-page.tsx'
import { SessionGate } from './session-gate.tsx'

const page = createRootRoute({
  component: () => (
    <SessionGate>
      <PlainPage />
    </SessionGate>
  ),
  notFoundComponent: () => null,
})

/** One page for every address: it reads the path by itself. */
export const plainRouter = createRouter({ routeTree: page, history: createHashHistory() })
