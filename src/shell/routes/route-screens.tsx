import { useRouter, type ErrorComponentProps } from '@tanstack/react-router'
import { Button } from '#design/button/button.tsx'
import { EmptyState } from '#design/states/empty-state.tsx'
import { ErrorScreen } from '#design/states/error-screen.tsx'
import { useNavigateTo } from '#src/navigation/navigation.ts'

/** Takes the place of a screen that failed, and brings it back without loading the page again. */
export function RouteErrorScreen({ reset }: Pick<ErrorComponentProps, 'reset'>) {
  const router = useRouter()
  const retry = () => {
    reset()
    void router.invalidate()
  }
  return <ErrorScreen onReload={retry} />
}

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
