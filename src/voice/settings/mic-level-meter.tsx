import { useEffect, useRef, type Ref } from 'react'
import { Meter, MwMeterIndicator, MwMeterMark, MwMeterTrack } from '#design/indicators/meter.tsx'
import type { VoiceSnapshot } from '../call/voice-snapshot.ts'

type MicLevelMeterProps = { readonly barRef: Ref<HTMLDivElement>; readonly markRef?: Ref<HTMLSpanElement> }

/** Its bar is moved through its element, so that nothing is drawn anew for each frame. */
export const MicLevelMeter = ({ barRef, markRef }: MicLevelMeterProps) => (
  <Meter value={0} aria-label="Microphone level">
    <MwMeterTrack>
      <MwMeterIndicator ref={barRef} />
      {markRef && <MwMeterMark ref={markRef} />}
    </MwMeterTrack>
  </Meter>
)

/** Where a level lies on the meter: the scale begins at -100 dB. */
export const meterPosition = (level: number): string => `${Math.min(100, Math.max(0, level + 100))}%`

/** The microphone of the call as its gate hears it. */
export const GateMeter = ({ voice: { meeting, gate } }: { readonly voice: Pick<VoiceSnapshot, 'meeting' | 'gate'> }) =>
  meeting && <Levels gate={gate} />

function Levels({ gate }: Pick<VoiceSnapshot, 'gate'>) {
  const bar = useRef<HTMLDivElement>(null)
  const mark = useRef<HTMLSpanElement>(null)
  useEffect(() => {
    let frame = 0
    const stop = gate.onLevel((level, isOpen, threshold) => {
      cancelAnimationFrame(frame)
      frame = requestAnimationFrame(() => {
        bar.current?.style.setProperty('width', meterPosition(level))
        bar.current?.toggleAttribute('data-active', isOpen)
        mark.current?.style.setProperty('inset-inline-start', meterPosition(threshold))
      })
    })
    return () => {
      stop()
      cancelAnimationFrame(frame)
    }
  }, [gate])
  return <MicLevelMeter barRef={bar} markRef={mark} />
}
