import { LinkEmbed } from './link-embed.tsx'

export const HARBOUR = `data:image/svg+xml,${encodeURIComponent(
  '<svg xmlns="http://www.w3.org/2000/svg" width="640" height="335"><rect width="640" height="335" fill="#7fb4d6"/><circle cx="500" cy="80" r="44" fill="#ffe3a6"/><path d="M0 335V220q160-90 320 0t320 0v115z" fill="#1f4f73"/><path d="M250 210h140l-24 34h-92zM318 205V90l60 110z" fill="#fff"/></svg>',
)}`

const article = {
  url: 'https://harborloom.example/guide/releases',
  site: 'harborloom guide',
  title: 'How a release leaves the harbour',
  description:
    'Every change passes three gates before it reaches people: the checks, a reader, and a day on staging. This page says who opens which gate, and what to do when one stays shut.',
}
const nothing = () => {}

export const examples = {
  'with a small picture': <LinkEmbed embed={{ ...article, image: HARBOUR }} onRemove={nothing} />,
  'with a large picture': <LinkEmbed embed={{ ...article, image: HARBOUR, large: true }} />,
  'without a picture': <LinkEmbed embed={{ ...article, large: true }} />,
  'only a picture': <LinkEmbed embed={{ url: article.url, image: HARBOUR }} onRemove={nothing} />,
}
