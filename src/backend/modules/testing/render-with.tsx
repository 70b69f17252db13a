import type { ComponentProps, ReactNode } from 'react'
import { render } from '#src/lib/testing/render.tsx'
import { FakeModules } from './fake-modules.tsx'

type Backend = ComponentProps<typeof FakeModules>['backend']

/** Mounts what asks the backend. */
export const renderWith = (backend: Backend, content: ReactNode, viewerId?: string) =>
  render(
    <FakeModules backend={backend} viewerId={viewerId}>
      {content}
    </FakeModules>,
  )
