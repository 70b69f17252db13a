import { useTopicNews } from '#src/places/directory/use-topic-news.ts'

/** Hears when one of the connectors has changed, such as by a sign-in that was finished elsewhere. */
export const useConnectorNews = (connectors: readonly { readonly id: string }[], onChange: () => void): void =>
  useTopicNews(
    connectors.map(({ id }) => `connectors:${id}`),
    ['updated', 'erased'],
    onChange,
  )
