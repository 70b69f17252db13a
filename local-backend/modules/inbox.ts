import { inbox } from '#modules/inbox/contract.ts'
import { clearItem, clearItems, openItem, removeItems, settleItem } from '../places/inbox.ts'
import { shownInbox } from '../places/shown-inbox.ts'
import { defineHandlers } from '../server/handlers.ts'
import { pageOf } from '../server/paging.ts'
import { checkOperator } from './operator-access.ts'

// The backend's own modules need no command to feed the inbox. Who runs the service may try out what they do.
export const inboxModule = defineHandlers(inbox, {
  open(opening, context) {
    checkOperator(context)
    return openItem(context, opening)
  },

  settle(settling, context) {
    checkOperator(context)
    return { cleared: settleItem(context, settling) }
  },

  mine({ state, ...paging }, { store, userId, refuse }) {
    const rows = shownInbox(store, userId).filter(item => item.state === state)
    const list = { list: `inbox ${userId} ${state}`, rows, newestFirst: true }
    const page = pageOf({ ...list, keyOf: ({ at, key }) => `${new Date(at).toISOString()} ${key}` }, paging)
    if (!page) throw refuse('INVALID_CURSOR')
    return page
  },

  count: (_, { store, userId }) => ({
    open: shownInbox(store, userId).filter(({ state }) => state === 'open').length,
  }),

  clear({ key }, context) {
    const { store, userId, now, refuse } = context
    const item = shownInbox(store, userId).find(known => known.key === key)
    if (!item) throw refuse('NOT_FOUND')
    return item.state === 'open' ? clearItem(context, item, now) : item
  },

  clearAll: (_, context) => ({ cleared: clearItems(context, context.userId) }),

  remove({ userId, projectId }, context) {
    checkOperator(context)
    return { removed: removeItems(context, userId, projectId) }
  },
})
