import type { AnyRouter } from '@tanstack/react-router'

/** Whether the path leads to a screen of the workspace, with its sidebar and dialogs. */
export const isInWorkspace = (router: Pick<AnyRouter, 'getMatchedRoutes'>, pathname: string): boolean =>
  router.getMatchedRoutes(pathname)[0].some(({ id }) => id === '/_workspace')
