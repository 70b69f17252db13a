import type { SfuSelf } from './sfu-self.ts'

/** Noise suppression works at this rate only. */
const SAMPLE_RATE = 48_000
/** Long enough not to click. */
const SWITCH_S = 0.005

type MicrophoneOptions = {
  readonly self: SfuSelf
  /** Whether one can go on without a microphone. */
  readonly mayListen: () => boolean
  readonly isLeft: () => boolean
  /** Gets the sound that is sent, each time another track takes the place of the one before. */
  readonly onTrack: (track: MediaStreamTrack) => void
  /** The microphone was pulled out, and there is no other one. */
  readonly onLost: () => void
}

/** The microphone and what its sound goes through before it is sent. */
export function createMicrophone({ self, mayListen, isLeft, onTrack, onLost }: MicrophoneOptions) {
  let stream: MediaStream | undefined
  let processing: MediaTrackConstraints | undefined
  let outlet: Outlet | undefined
  let isBuilt = false
  let last: Promise<unknown> = Promise.resolve()
  let isLost = false

  const firstOutlet = () => (outlet ??= createOutlet())

  async function open(): Promise<MediaStream | undefined> {
    const { device, processing } = self
    const audio = { ...processing, ...(device && { deviceId: { exact: device.deviceId } }) }
    try {
      return await navigator.mediaDevices.getUserMedia({ audio })
    } catch (error) {
      if (isLost || mayListen()) return undefined
      throw error
    }
  }

  async function build(reopen: boolean): Promise<void> {
    if (isLeft()) return
    const next = isBuilt ? createOutlet() : firstOutlet()
    const { context } = next
    try {
      // They take as long to load as the microphone to open.
      const nodes = Promise.all(self.middlewares.map(async middleware => middleware(context)))
      nodes.catch(() => {}) // it is waited for below
      if (reopen || (!stream && !self.listening)) await replaceStream()
      if (isLeft()) return
      const source = stream ? context.createMediaStreamSource(stream) : silence(context)
      const end = stream ? connected(source, await nodes) : source
      if (isLeft()) return
      end.connect(next.gain)
      isBuilt = true
      if (next !== outlet) {
        void outlet?.context.close() // it was heard until here
        outlet = next
        onTrack(next.track)
      }
      follow()
    } finally {
      if (next !== outlet) void context.close()
    }
  }

  async function replaceStream(): Promise<void> {
    // While one is open, Chromium processes the next one's sound in the same way.
    const isStopped = stream && processing !== self.processing
    if (isStopped) stopTracks(stream)
    processing = self.processing
    const opened = await open().catch((error: unknown) => {
      if (isStopped) void replaceLost()
      throw error
    })
    if (isLeft()) return stopTracks(opened)
    stopTracks(stream)
    stream = opened
    self.rawAudioTrack = opened?.getAudioTracks()[0]
    self.rawAudioTrack?.addEventListener('ended', () => void replaceLost())
    self.listening = !opened
  }

  /** Goes on with the system's own choice. */
  async function replaceLost(): Promise<void> {
    self.device = undefined
    isLost = true
    await rebuild(true).catch(() => {}) // the sound that is sent stays silent
    isLost = false
    if (self.listening && !isLeft()) onLost()
  }

  /** Makes the chain anew. `reopen`: also the microphone itself. */
  function rebuild(reopen = false): Promise<void> {
    const run = last.then(() => build(reopen))
    last = run.catch(() => {}) // whoever asked hears of it
    return run
  }

  function follow() {
    outlet?.gain.gain.setTargetAtTime(self.audioEnabled ? 1 : 0, outlet.context.currentTime, SWITCH_S)
  }

  return {
    isBuilt: () => isBuilt,
    rebuild,
    /** What is sent: silence until the microphone is open, so that the voice server is reached meanwhile. */
    track: () => firstOutlet().track,
    /** Follows `audioEnabled` at once: nothing is heard of a muted person, whatever the connection does. */
    follow,
    close() {
      stopTracks(stream)
      return outlet?.context.close().catch(() => {}) // it may be closed already
    },
  }
}

type Outlet = ReturnType<typeof createOutlet>

/** Where the sound ends: a switch that is closed at first, and the track that others get. */
function createOutlet() {
  const context = createMicContext()
  const gain = new GainNode(context, { gain: 0 })
  const destination = context.createMediaStreamDestination()
  gain.connect(destination)
  const [track] = destination.stream.getAudioTracks()
  if (!track) throw new Error('No sound to send')
  return { context, gain, track }
}

function createMicContext(): AudioContext {
  const context = newContext()
  context.resume().catch(() => {}) // closed before it began
  return context
}

function newContext(): AudioContext {
  try {
    return new AudioContext({ sampleRate: SAMPLE_RATE })
  } catch {
    return new AudioContext()
  }
}

const connected = (source: AudioNode, nodes: readonly AudioNode[]): AudioNode =>
  nodes.reduce((end, node) => end.connect(node), source)

function silence(context: AudioContext): AudioNode {
  const source = context.createConstantSource()
  source.start()
  const gain = context.createGain()
  gain.gain.value = 0
  return source.connect(gain)
}

export function stopTracks(stream: MediaStream | undefined): void {
  for (const track of stream?.getTracks() ?? []) track.stop()
}
