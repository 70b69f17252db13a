import type { MakeChange } from '../server/change.ts'
import { json, type Routes } from '../server/endpoint.ts'
import type { Store } from '../server/store.ts'

/** The invite that waits for the application's first start: one code under the key `next`. */
export const pendingInvites = (store: Store) => store.table<string>('pendingInvites')

export const inviteRoutes = (change: MakeChange): Routes => ({
  'POST /invite/pending': () =>
    change(({ store }) => {
      const code = pendingInvites(store).get('next')
      pendingInvites(store).remove('next')
      return json({ code })
    }),
})
