import type { MessageViewProps } from './message-view-props.ts'

const capabilities = [
  'onReact',
  'onPin',
  'onThread',
  'onForward',
  'onCreateCard',
  'onOpenCard',
  'onMarkUnread',
  'onReport',
  'onDelete',
  'onUndo',
  'onRetry',
  'onDecide',
  'onRemoveEmbeds',
  'profile',
  'onOpenMessage',
  'onShowPins',
  'moderate',
  'onCopyLink',
] as const satisfies readonly (keyof MessageViewProps)[]

/** Says what can be done with messages. Rows get the actions through a ref, so only this draws them again. */
export const capabilityKey = (view: MessageViewProps): string =>
  capabilities.map(name => (view[name] ? '1' : '0')).join('') + (view.pinHint ?? '')
