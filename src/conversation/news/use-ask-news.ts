import { useState } from 'react'
import { joinSentences } from '#kit/collections/announcer.ts'
import { Ask } from '#modules/ask/data.ts'
import { useTopicNews } from '#src/places/directory/use-topic-news.ts'
import type { News } from './tell-news.ts'

/** What is asked in a place while it is open, in a row of its own or within a bot's reply. */
export function useAskNews(placeId: string, nameOf: (asker: Ask['askedBy']) => string): readonly News[] {
  const [news, setNews] = useState<readonly News[]>([])
  useTopicNews([`places:${placeId}:asks`], ['asked'], (payload, live) => {
    const asked = live && Ask.safeParse(payload).data
    if (!asked) return
    const { id: key, askedBy, title, request } = asked
    const words = () => joinSentences([`${nameOf(askedBy)} asks: ${title ?? request}`, title ? request : ''])
    setNews(known => [...known, { key, words, is: 'to them' }])
  })
  return news
}
