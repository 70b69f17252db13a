import { useRouter, type ErrorComponentProps } from '@tanstack/react-router'
import { Button } from '#design/button/button.tsx'
import { EmptyState } from '#design/states/empty-state.tsx'
import { ErrorScreen } from '#design/states/error-screen.tsx'
import { persistence, useNetwork } from '#src/backend/backend.ts'
import { useNavigateTo } from '#src/navigation/navigation.ts'

/** Takes the place of a screen that failed, and brings it back without loading the page again. */
export function RouteErrorScreen({ reset }: Pick<ErrorComponentProps, 'reset'>) {
  const router = useRouter()
  const isOnline = useNetwork()
  const retry = async () => {
    if (isOnline) await forgetStoredRows()
    reset()
    void router.invalidate()
  }
  return <ErrorScreen onReload={retry} />
}

/** What is stored may be what can't be drawn, and while nothing is drawn nobody asks for newer rows. */
const forgetStoredRows = () =>
  Promise.allSettled([
    persistence.deleteWhere(() => true, { onlyHere: true }),
    persistence.deleteViewsWhere(() => true, { onlyHere: true }),
  ])

export const NotFoundScreen = () => (
  <EmptyState
    icon="hash"
    title="Page not found"
    description="That link doesn’t match a page here."
    action={<GoHome />}
  />
)

export function GoHome() {
  const navigateTo = useNavigateTo()
  return <Button onClick={() => navigateTo('/', { replace: true })}>Go home</Button>
}
