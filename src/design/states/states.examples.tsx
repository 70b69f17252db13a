import { Button } from '../button/button.tsx'
import { EmptyState } from './empty-state.tsx'
import { ErrorScreen } from './error-screen.tsx'
import { LoadFailed, LoadFailedInline } from './load-failed.tsx'
import { LoadingLine } from './loading-line.tsx'
import { LoadingScreen } from './loading-screen.tsx'
import { StaleNotice } from './stale-notice.tsx'

const nothing = () => {}
const failed = { what: 'your servers', onRetry: nothing }

export const examples = {
  empty: (
    <EmptyState
      icon="inbox"
      title="Nothing waits for you"
      description="What others ask of you will appear here."
      action={<Button variant="outline">Look at older ones</Button>}
    />
  ),
  'failed to load': <LoadFailed {...failed} />,
  'trying again': <LoadFailed {...failed} retrying />,
  'failed on one line': <LoadFailedInline {...failed} />,
  stale: <StaleNotice />,
  'loading something small': <LoadingLine>Loading files…</LoadingLine>,
  loading: <LoadingScreen message="Setting things up" />,
  'slow to load': <LoadingScreen slow />,
  crashed: <ErrorScreen onReload={nothing} />,
}
