import { type ComponentProps, Suspense } from 'react'
import { lateScreen } from '#design/states/late-screen.tsx'
import type { ConnectorList } from './connector-list.tsx'

const Late = lateScreen(async () => (await import('./connector-list.tsx')).ConnectorList)

/** For places that seldom show a connector: its code comes with the first one. */
export const LateConnectorList = (props: ComponentProps<typeof ConnectorList>) => (
  <Suspense>
    <Late {...props} />
  </Suspense>
)
