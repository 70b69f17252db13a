import * as stylex from '@stylexjs/stylex'
import { Suspense, useEffect, useState } from 'react'
import type { VoiceSnapshot } from '#src/voice/call/voice-snapshot.ts'
import { CallCover, VoiceDock } from '../routes/late-screens.ts'

/** Where the sidebar shows the call. From the first one on it stays, so that it can leave in motion. */
export function VoicePanel({ voice }: { readonly voice: VoiceSnapshot }) {
  const [wasUsed, setUsed] = useState(false)
  if (!wasUsed && (voice.target || voice.failed)) setUsed(true)
  useEffect(() => {
    if (wasUsed) void CallCover.preload() // it is there when the call has begun
  }, [wasUsed])
  return (
    wasUsed && (
      <div {...stylex.props(styles.panel)}>
        <Suspense>
          <VoiceDock voice={voice} />
        </Suspense>
      </div>
    )
  )
}

const styles = stylex.create({ panel: { display: { default: 'block', ':empty': 'none' }, position: 'relative' } })
