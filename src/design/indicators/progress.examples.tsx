import type { ComponentProps } from 'react'
import { MwProgressIndicator, MwProgressLabel, MwProgressTrack, MwProgressValue, Progress } from './progress.tsx'

const upload = (props: ComponentProps<typeof Progress>) => (
  <Progress {...props}>
    <MwProgressLabel>Uploading 3 files</MwProgressLabel>
    <MwProgressValue />
    <MwProgressTrack>
      <MwProgressIndicator />
    </MwProgressTrack>
  </Progress>
)

export const examples = {
  'under way': upload({ value: 40 }),
  complete: upload({ value: 100 }),
  'without a value': upload({ value: null }),
}
