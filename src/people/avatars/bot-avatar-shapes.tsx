import type { ReactNode } from 'react'

const HUES = [330, 270, 200, 160, 40, 20, 240] as const
const LIGHTNESS = [0.78, 0.64, 0.5] as const

/** What tells the drawings of two seeds apart. */
export function botAvatarTraits(seed: string) {
  const hash = hashOf(seed)
  const hue = HUES[hash % HUES.length] ?? HUES[0]
  return {
    tones: LIGHTNESS.slice(0, 1 + ((hash >>> 3) % 3)).map(lightness => `oklch(${lightness} 0.15 ${hue})`),
    count: 3 + ((hash >>> 5) % 3),
    pattern: (hash >>> 7) % PATTERNS.length,
  }
}

/** A bot's face: always the same for a seed. It lies around the middle of a drawing 24 units wide. */
export function botAvatarShapes(seed: string): ReactNode {
  const { tones, count, pattern } = botAvatarTraits(seed)
  return PATTERNS[pattern]?.(index => tones[index % tones.length], count)
}

/** FNV-1a with 32 bits. Of a character outside the basic plane only the first half counts. */
export function hashOf(seed: string): number {
  let hash = 0x811c9dc5
  for (const character of seed) hash = Math.imul(hash ^ character.charCodeAt(0), 0x01000193)
  return hash >>> 0
}

type Tone = (index: number) => string | undefined

const PATTERNS: readonly ((tone: Tone, count: number) => ReactNode)[] = [
  (tone, count) => (
    <>
      {around(count, (index, transform) => (
        <circle key={index} cy={-4.6} r={6} fill={tone(index)} opacity={0.75} transform={transform} />
      ))}
      <circle r={2} fill={tone(count)} />
    </>
  ),
  tone => (
    <g transform="rotate(45)">
      {[-6, 0, 6].flatMap(y =>
        [-6, 0, 6].map(x => {
          const isCentre = x === 0 && y === 0
          const fill = tone(isCentre ? 1 : x !== 0 && y !== 0 ? 2 : 0)
          return <circle key={`${x} ${y}`} cx={x} cy={y} r={isCentre ? 2.6 : 1.7} fill={fill} />
        }),
      )}
    </g>
  ),
  (tone, count) =>
    times(count, index => (
      <rect
        key={index}
        x={-7}
        y={-7}
        width={14}
        height={14}
        rx={2.5}
        fill="none"
        stroke={tone(index)}
        strokeWidth={1.8}
        transform={`rotate(${(90 / count) * index})`}
      />
    )),
  tone => [10, 6.5, 3].map((r, index) => <circle key={r} r={r} fill="none" stroke={tone(index)} strokeWidth={2} />),
  (tone, count) =>
    around(count + 1, (index, transform) => (
      <ellipse key={index} cy={-5} rx={3} ry={6} fill={tone(index)} opacity={0.75} transform={transform} />
    )),
  (tone, count) => (
    <>
      {around(count + 4, (index, transform) => (
        <circle key={index} cy={-8} r={1.8} fill={tone(index)} transform={transform} />
      ))}
      <circle r={4} fill={tone(1)} />
    </>
  ),
  tone =>
    [10, 6.5, 3].map((r, index) => (
      <rect
        key={r}
        x={-r / 1.4}
        y={-r / 1.4}
        width={r * 1.42}
        height={r * 1.42}
        rx={1}
        fill={tone(index)}
        transform="rotate(45)"
      />
    )),
  tone => (
    <>
      <circle cx={-3.5} r={6.5} fill={tone(0)} opacity={0.75} />
      <circle cx={3.5} r={6.5} fill={tone(1)} opacity={0.75} />
    </>
  ),
]

const times = (count: number, draw: (index: number) => ReactNode) =>
  Array.from({ length: count }, (_, index) => draw(index))

/** Evenly in a circle around the middle. */
const around = (count: number, draw: (index: number, transform: string) => ReactNode) =>
  times(count, index => draw(index, `rotate(${(360 / count) * index})`))
