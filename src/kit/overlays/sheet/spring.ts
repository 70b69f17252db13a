/** What is left of the way to the target, and its speed, at a time in milliseconds. */
export type Spring = {
  readonly position: (time: number) => number
  readonly velocity: (time: number) => number
}

const CRITICAL = 1e-6
const SETTLED_PX = 0.5
const SETTLED_PX_PER_MS = 0.02
const LONGEST_MS = 10_000
/** Easings hold a value for each frame of a fast screen. */
const EASING_STEP_MS = 1000 / 120

/**
 * A spring that starts at a displacement from its target. `response` is the period in seconds that it would have
 * without damping; with a damping ratio below 1 it overshoots.
 */
export function springMotion(response: number, dampingRatio: number, displacement: number, velocity: number): Spring {
  const frequency = (2 * Math.PI) / (response * 1000)
  if (Math.abs(dampingRatio - 1) < CRITICAL) return criticallyDamped(frequency, displacement, velocity)
  if (dampingRatio < 1) return underDamped(frequency, dampingRatio, displacement, velocity)
  return overDamped(frequency, dampingRatio, displacement, velocity)
}

/** How long the spring takes until nobody sees it move. */
export function settleTime({ position, velocity }: Spring): number {
  let time = 0
  while (time < LONGEST_MS && (Math.abs(position(time)) > SETTLED_PX || Math.abs(velocity(time)) > SETTLED_PX_PER_MS)) {
    time++
  }
  return time
}

/** The spring's way between two places as a CSS easing, so that the browser plays it without a script. */
export function springEasing({ position }: Spring, from: number, to: number, duration: number): string {
  const distance = to - from
  if (Math.abs(distance) < CRITICAL) return 'linear'
  const steps = Array.from({ length: Math.ceil(duration / EASING_STEP_MS) }, (_, step) => step * EASING_STEP_MS)
  return linearEasing([...steps.map(time => 1 + position(time) / distance), 1])
}

export const linearEasing = (values: readonly number[]): string => `linear(${values.map(roundTo4).join(', ')})`

export const roundTo4 = (value: number): number => Math.round(value * 1e4) / 1e4

/** Whether the browser plays easings with values of our own. */
export const supportsLinearEasing = (): boolean => CSS.supports('animation-timing-function', 'linear(0, 1)')

function criticallyDamped(frequency: number, displacement: number, velocity: number): Spring {
  const rate = velocity + frequency * displacement
  const decay = (time: number) => Math.exp(-frequency * time)
  return {
    position: time => decay(time) * (displacement + rate * time),
    velocity: time => decay(time) * (rate - frequency * (displacement + rate * time)),
  }
}

function underDamped(frequency: number, dampingRatio: number, displacement: number, velocity: number): Spring {
  const damping = dampingRatio * frequency
  const swing = frequency * Math.sqrt(1 - dampingRatio ** 2)
  const sine = (velocity + damping * displacement) / swing
  const wave = (time: number, cosinePart: number, sinePart: number) =>
    Math.exp(-damping * time) * (cosinePart * Math.cos(swing * time) + sinePart * Math.sin(swing * time))
  return {
    position: time => wave(time, displacement, sine),
    velocity: time => wave(time, sine * swing - damping * displacement, -(displacement * swing + damping * sine)),
  }
}

function overDamped(frequency: number, dampingRatio: number, displacement: number, velocity: number): Spring {
  const spread = Math.sqrt(dampingRatio ** 2 - 1)
  const fast = -frequency * (dampingRatio + spread)
  const slow = -frequency * (dampingRatio - spread)
  const slowPart = (velocity - fast * displacement) / (slow - fast)
  const fastPart = displacement - slowPart
  return {
    position: time => slowPart * Math.exp(slow * time) + fastPart * Math.exp(fast * time),
    velocity: time => slowPart * slow * Math.exp(slow * time) + fastPart * fast * Math.exp(fast * time),
  }
}
