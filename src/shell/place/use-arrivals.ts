import { useRouter } from '@tanstack/react-router'
import { useLayoutEffect } from 'react'
import { arriveAt, awaitPlace, endArrival } from '#src/host/arrival.ts'
import { stepOutside } from '#src/lib/steps.ts'
import { routeIdsOf } from '#src/navigation/navigation.ts'
import { isServerPage } from '#src/navigation/place-ref.ts'
import { messageSearch, parseSearch } from '#src/navigation/route-search.ts'

/** Lets a person write at once in the conversation to which the address leads, also before it shows. */
export function useArrivals(): void {
  const { history } = useRouter()
  // Before the pages within: a project that opens a thread takes it out of the address.
  useLayoutEffect(() => {
    let open: Conversation = {}
    const follow = () => {
      const before = open
      open = conversationAt(history.location)
      const { server, room, thread } = open
      history.flush() // a draft is begun at the address of its place
      if (thread && thread !== before.thread) arriveAt(thread)
      else if (room && room !== before.room) arriveAt(room)
      else if (server && server !== before.server) awaitPlace()
      else if (!server && !room && history.location.pathname !== '/') endArrival(before.room)
    }
    follow()
    return history.subscribe(({ action }) => {
      // "Back" in the menu bar or of a browser is no press on the page.
      if (action.type !== 'PUSH' && action.type !== 'REPLACE') stepOutside()
      follow()
    })
  }, [history])
}

/** By the keys of their drafts. */
type Conversation = {
  readonly room?: string
  readonly thread?: string
  /** Leads on to a channel once that is known. */
  readonly server?: string
}

function conversationAt({ pathname, search }: { readonly pathname: string; readonly search: string }): Conversation {
  const { sid, cid } = routeIdsOf(pathname)
  if (!cid) return sid === 'dms' ? {} : { server: sid }
  if (isServerPage(cid)) return {}
  return { room: sid === 'dms' ? `dm:${cid}` : cid, thread: messageSearch.parse(parseSearch(search)).thread }
}
