import { createMemoryHistory, createRootRoute, createRoute, createRouter, RouterProvider } from '@tanstack/react-router'
import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { renderWith } from '#src/backend/modules/testing/render-with.tsx'
import { cardOf } from '#src/projects/card/testing/cards.ts'
import { backendWith } from '#src/projects/board/cards-board.examples.tsx'
import { ModuleBoard } from './module-links.tsx'

test('a link to a project’s board shows its cards', async () => {
  const root = createRootRoute()
  const board = createRoute({ getParentRoute: () => root, path: '/modules/projects/$id/board', component: ModuleBoard })
  const history = createMemoryHistory({ initialEntries: ['/modules/projects/p1/board'] })
  renderWith(
    backendWith([cardOf('a')]),
    <RouterProvider router={createRouter({ routeTree: root.addChildren([board]), history })} />,
    'me',
  )
  await expect.element(page.getByText('Card a')).toBeVisible()
})
