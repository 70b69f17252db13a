import { useMemo } from 'react'
import { useRouter, useRouterState } from '@tanstack/react-router'

/** Where the router is, for reports. */
export type RouterInfo = ReturnType<typeof useRouterInfo>

export function useRouterInfo() {
  const router = useRouter()
  const { location, matches, status } = useRouterState()
  return useMemo(() => {
    const last = matches.at(-1)
    return {
      routeId: String(last?.routeId ?? '__root__'),
      pathname: location.pathname,
      publicHref: router.buildLocation({ to: '.', search: true }).publicHref,
      paramsText: JSON.stringify(last?.params ?? {}),
      searchText: location.searchStr || 'none',
      matches: matches.map(({ routeId }) => String(routeId)),
      status,
    }
  }, [router, location, matches, status])
}
