/** How far in from each edge the backdrop is bent. */
const EDGE = 0.14

const stops = (channel: (value: number) => string) =>
  [
    [0, 255],
    [EDGE, 128],
    [1 - EDGE, 128],
    [1, 0],
  ]
    .map(([offset = 0, value = 0]) => `<stop offset="${offset}" stop-color="${channel(value)}"/>`)
    .join('')

/** Red says how far a point moves across, green how far down; 128 is not at all. */
const MAP = [
  '<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 100 100" preserveAspectRatio="none">',
  `<linearGradient id="x">${stops(value => `rgb(${value},0,0)`)}</linearGradient>`,
  `<linearGradient id="y" x2="0" y2="1">${stops(value => `rgb(0,${value},0)`)}</linearGradient>`,
  '<rect width="100" height="100" fill="url(#x)"/>',
  '<rect width="100" height="100" fill="url(#y)" style="mix-blend-mode:screen"/>',
  '</svg>',
].join('')

const ESCAPES: Readonly<Record<string, string>> = { '<': '%3C', '>': '%3E', '#': '%23' }
const MAP_ADDRESS = `data:image/svg+xml,${MAP.replace(/[<>#]/g, character => ESCAPES[character] ?? character)}`

/** Bends what lies behind a card at the card's edges, as thick glass does. */
export const LiquidFilter = ({ id }: { readonly id: string }) => (
  <svg aria-hidden="true" width="0" height="0" style={{ position: 'absolute' }}>
    <filter
      id={id}
      x="0"
      y="0"
      width="1"
      height="1"
      filterUnits="objectBoundingBox"
      primitiveUnits="objectBoundingBox"
      colorInterpolationFilters="sRGB"
    >
      <feImage href={MAP_ADDRESS} x="0" y="0" width="1" height="1" preserveAspectRatio="none" result="map" />
      <feGaussianBlur in="SourceGraphic" stdDeviation="0.01" result="blur" />
      <feColorMatrix in="blur" type="saturate" values="1.6" result="vivid" />
      <feDisplacementMap in="vivid" in2="map" scale="0.08" xChannelSelector="R" yChannelSelector="G" />
    </filter>
  </svg>
)

/** Only Chromium takes such a filter for a backdrop. */
export const canRefract = () => navigator.userAgent.includes('Chrome/')
