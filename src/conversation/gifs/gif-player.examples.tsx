import { GifSlot } from './gif-player.tsx'

const pictureOf = (color: string) =>
  `data:image/svg+xml,${encodeURIComponent(
    `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 4 3"><rect width="4" height="3" fill="${color}"/></svg>`,
  )}`
const gif = { src: pictureOf('#7aa'), still: pictureOf('#a7a'), width: 240, height: 180, label: 'A cat types' }

export const examples = {
  playing: <GifSlot {...gif} reduceMotion={false} />,
  'held still': <GifSlot {...gif} reduceMotion />,
  'too wide': <GifSlot {...gif} width={1000} height={100} />,
  gone: <GifSlot {...gif} unavailable />,
}
