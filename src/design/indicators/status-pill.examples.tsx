import { MwRow } from '../layout/stacks.tsx'
import { MwStatusPillDot, MwStatusPillText, StatusPill } from './status-pill.tsx'

const TONES = ['neutral', 'active', 'warning', 'danger'] as const
const button = <button type="button" />

export const examples = {
  tones: (
    <MwRow>
      {TONES.map(tone => (
        <StatusPill key={tone}>
          <MwStatusPillDot tone={tone} />
          <MwStatusPillText>{tone}</MwStatusPillText>
        </StatusPill>
      ))}
    </MwRow>
  ),
  'opens a menu': (
    <MwRow>
      {['', 'hover', 'active', 'focus'].map(state => (
        <StatusPill key={state} render={button} aria-haspopup="menu" data-preview={state}>
          <MwStatusPillDot tone="active" />
          <MwStatusPillText>In progress</MwStatusPillText>
        </StatusPill>
      ))}
    </MwRow>
  ),
  floating: (
    <MwRow>
      <StatusPill floating>Mara is typing</StatusPill>
      <StatusPill floating render={button}>
        3 waiting
      </StatusPill>
    </MwRow>
  ),
  'long text': (
    <div style={{ width: 160 }}>
      <StatusPill>
        <MwStatusPillDot />
        <MwStatusPillText>Waits for a review by somebody else</MwStatusPillText>
      </StatusPill>
    </div>
  ),
}
