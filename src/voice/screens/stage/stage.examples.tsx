import type { ReactNode } from 'react'
import { FakeModules } from '#src/backend/modules/testing/fake-modules.tsx'
import { memberLook } from '#src/people/looks/member-look.ts'
import { fakeBackend } from '#src/records/testing/fake-backend.ts'
import type { CallControlsSpec } from './call-controls.tsx'
import { CallPaneHeader } from './call-pane-header.tsx'
import { CallStage } from './call-stage.tsx'
import { CallMemberTile, CallTileGrid } from './call-tiles.tsx'

const nothing = () => {}
const controls: CallControlsSpec = {
  mic: { on: true, onToggle: nothing },
  deafen: { on: false, onToggle: nothing },
  camera: { on: false, onToggle: nothing },
  share: { on: false, onToggle: nothing },
  onLeave: nothing,
}
const people = ['Mara Lindqvist', 'Jonas Weber', 'Inês Carvalho', 'Tomasz', 'Aiko Tanaka'].map((name, index) =>
  memberLook({ id: `p${index}`, name }),
)

const Pane = ({ width = 720, children }: { readonly width?: number; readonly children: ReactNode }) => (
  <FakeModules backend={fakeBackend({ 'directChat.mine': () => ({ items: [] }) })}>
    <div style={{ display: 'flex', flexDirection: 'column', height: 480, maxWidth: '100%', width }}>{children}</div>
  </FakeModules>
)

const call = (count: number, width?: number) => (
  <Pane width={width}>
    <CallStage
      controls={controls}
      onWatch={nothing}
      shares={
        count === 5
          ? [
              { id: 'p0', name: 'Mara', own: true },
              { id: 'p1', name: 'Jonas Weber', own: false },
            ]
          : []
      }
    >
      <CallTileGrid>
        {people.slice(0, count).map((member, index) => (
          <CallMemberTile
            key={member.name}
            member={member}
            muted={index === 1}
            listening={index === 2}
            tileRef={tile => tile?.style.setProperty('--level', index === 0 ? '1' : '0')}
          />
        ))}
      </CallTileGrid>
    </CallStage>
  </Pane>
)

export const examples = {
  two: call(2),
  'two, narrow': call(2, 360),
  three: call(3),
  four: call(4),
  'five, with shared screens': call(5),
  header: (
    <Pane>
      <CallPaneHeader title="lounge" status="Poor connection" onOpen={nothing} />
      <CallPaneHeader title="Ana Pires" dm closeLabel="Hide call" onClose={nothing} />
    </Pane>
  ),
}
