/** Newer than the compiler's own types; browsers other than Chromium may lack it. */
type ChoosesOutput = { setSinkId?(deviceId: string): Promise<void> }

/** Lets the context play on that device; the empty text is the system's own choice. If it can't, it plays on where it did. */
export function playOnDevice(context: AudioContext & ChoosesOutput, deviceId: string): void {
  const refused = () => {}
  void context.setSinkId?.(deviceId === 'default' ? '' : deviceId).catch(refused)
}
