import * as stylex from '@stylexjs/stylex'
import { useEffect, useRef, useState } from 'react'
import { colorTokens, spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { Text } from '#design/type/text.tsx'
import { errorText } from '#src/lib/error-text.ts'
import type { Preferences } from '#src/host/preferences/preferences.ts'
import { analyserLevel } from '../audio/levels.ts'
import { DeviceSelect } from './device-select.tsx'
import { meterPosition, MicLevelMeter } from './mic-level-meter.tsx'

const LEVEL_WINDOW = 1024

type DeviceSettingsProps = {
  /** The stored devices; empty for the system's own choice. */
  readonly input: string
  readonly output: string
  readonly onChange: (patch: Partial<Preferences>) => void
}

/** Listens to the chosen microphone as long as it is shown. */
export function DeviceSettings({ input, output, onChange }: DeviceSettingsProps) {
  const { devices, error, bar } = useMicrophone(input)
  const ofKind = (kind: MediaDeviceKind) => devices.filter(device => device.kind === kind)
  return (
    <div {...stylex.props(styles.devices)}>
      <DeviceSelect
        label="Microphone"
        devices={ofKind('audioinput')}
        value={input}
        onChange={inputDevice => onChange({ inputDevice })}
      >
        {error === undefined ? (
          <MicLevelMeter barRef={bar} />
        ) : (
          <Text variant="metadata" {...stylex.props(styles.fault)}>
            Couldn't open your microphone ({error}).
          </Text>
        )}
      </DeviceSelect>
      <DeviceSelect
        label="Speakers"
        devices={ofKind('audiooutput')}
        value={output}
        onChange={outputDevice => onChange({ outputDevice })}
      />
    </div>
  )
}

function useMicrophone(input: string) {
  const [devices, setDevices] = useState<readonly MediaDeviceInfo[]>([])
  const [failed, setFailed] = useState<{ readonly input: string; readonly error: string }>()
  const bar = useRef<HTMLDivElement>(null)
  useEffect(() => {
    let isOver = false
    let stopMeter = () => {}
    const list = async () => {
      const known = await navigator.mediaDevices.enumerateDevices()
      if (!isOver) setDevices(known.filter(({ kind, deviceId }) => kind !== 'videoinput' && deviceId !== ''))
    }
    const listen = async () => {
      try {
        const stream = await navigator.mediaDevices.getUserMedia({
          audio: input === '' || { deviceId: { ideal: input } },
        })
        if (isOver) return stopTracks(stream)
        setFailed(undefined)
        stopMeter = showLevel(stream, level => bar.current?.style.setProperty('width', meterPosition(level)))
      } catch (failure) {
        if (!isOver) setFailed({ input, error: errorText(failure, String(failure)) })
      }
      // Before the microphone was allowed, devices have no names.
      await list()
    }
    const onChange = () => void list()
    navigator.mediaDevices.addEventListener('devicechange', onChange)
    void listen()
    return () => {
      isOver = true
      stopMeter()
      navigator.mediaDevices.removeEventListener('devicechange', onChange)
    }
  }, [input])
  return { devices, error: failed?.input === input ? failed.error : undefined, bar }
}

/** Tells how loud the microphone is on every frame. Its end closes the microphone. */
function showLevel(stream: MediaStream, show: (level: number) => void): () => void {
  const context = new AudioContext()
  const analyser = new AnalyserNode(context, { fftSize: LEVEL_WINDOW })
  new MediaStreamAudioSourceNode(context, { mediaStream: stream }).connect(analyser)
  const buffer = new Float32Array(LEVEL_WINDOW)
  const draw = () => {
    show(analyserLevel(analyser, buffer))
    frame = requestAnimationFrame(draw)
  }
  let frame = requestAnimationFrame(draw)
  return () => {
    cancelAnimationFrame(frame)
    stopTracks(stream)
    void context.close()
  }
}

const stopTracks = (stream: MediaStream) => stream.getTracks().forEach(track => track.stop())

const styles = stylex.create({
  devices: {
    alignItems: 'start',
    display: 'grid',
    gap: spaceTokens.size4,
    gridTemplateColumns: 'repeat(auto-fit, minmax(min(100%, 14rem), 1fr))',
  },
  fault: { color: colorTokens.textDestructive },
})
