import type { ComponentProps } from 'react'
import { Facts, MwFactsLabel, MwFactsRow, MwFactsValue } from './facts.tsx'
import { MwFactsCopyValue } from './facts-copy-value.tsx'

const Call = (props: ComponentProps<typeof Facts>) => (
  <div style={{ width: 360 }}>
    <Facts {...props}>
      <MwFactsRow>
        <MwFactsLabel>Ping</MwFactsLabel>
        <MwFactsValue>24 ms</MwFactsValue>
      </MwFactsRow>
      <MwFactsRow>
        <MwFactsLabel>Packet loss</MwFactsLabel>
        <MwFactsValue>0.2 %</MwFactsValue>
      </MwFactsRow>
      <MwFactsRow>
        <MwFactsLabel>Session</MwFactsLabel>
        <MwFactsValue code>
          ca_7f3e
          <MwFactsCopyValue value="ca_7f3e" label="Copy the session" />
        </MwFactsValue>
      </MwFactsRow>
    </Facts>
  </div>
)

export const examples = {
  plain: <Call />,
  'labels of one width': <Call labelWidth="fixed" />,
  striped: <Call variant="striped" />,
  leaders: <Call variant="leaders" />,
}
