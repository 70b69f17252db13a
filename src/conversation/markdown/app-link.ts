const SEGMENT = /^[\w.-]+$/

/** The path that a link to a channel or to one of its threads stands for. Nothing for any other link. */
export function appLinkToRoute(link: string): string | undefined {
  const url = URL.parse(link)
  if (url?.protocol !== 'quorvex:' || url.host !== 'channels' || url.username || url.password) return undefined
  const ids = url.pathname.split('/').slice(1)
  if (ids.length !== 2 || !ids.every(id => SEGMENT.test(id))) return undefined
  const path = `/channels/${ids.join('/')}`
  const thread = url.searchParams.get('thread')
  if (!thread) return path
  return SEGMENT.test(thread) ? `${path}?thread=${encodeURIComponent(thread)}` : undefined
}
