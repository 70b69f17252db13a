import { setBackendBase } from './backend-address.ts'
import { createBackendSession } from './session.ts'

// What nearly every screen needs of the backend. Loading this makes the page's one session.

// oxlint-disable typescript/unbound-method -- the session is made of closures, none of which knows `this`
export const {
  connect,
  backendUrl,
  currentProfileId,
  persistence,
  notifyUnauthorized,
  setUnauthorizedHandler,
  setStreamDown,
  enter,
  reauth,
  useSignedOut,
  useHydrating,
  useIsOperator,
  useNetwork,
  useKeepTrying,
  signIn,
  signInWith,
  sendResetCode,
  resetWithEmailCode,
  startGuest,
  signOut,
  takeTypedName,
  claim,
  addEmail,
  verifyEmail,
  deleteAccount,
  makeResetCode,
  resetPassword,
} = createBackendSession({ onAddress: setBackendBase })

export { callContract } from '#frontend/live/contract-call.ts'
export { createModuleClient } from '#frontend/live/module-client.ts'
export { RpcError } from '#frontend/live/rpc-error.ts'
export { account } from '#modules/account/contract.ts'
export { directChat } from '#modules/direct-chat/contract.ts'
export { message } from '#modules/message/contract.ts'
export { readState } from '#modules/read-state/contract.ts'
export { server } from '#modules/server/contract.ts'
export { auditKinds } from '#modules/server/data.ts'
export { isGuestEmail } from '#src/lib/guest-email.ts'
export { handleFromName } from '#src/lib/handle-from-name.ts'
export { MENTION_BOUNDARY, mentionsName } from '#src/lib/mentions.ts'
export { backendAddress, serverPlaceId } from './backend-address.ts'
export { createBackendClient } from './backend-client.ts'
export { BOT_COMMAND, BRIEF_COMMAND, CATCH_UP_COMMAND, COMPOSER_MAX_CHARS } from './chat-commands.ts'
export { deadlineStore, useNow, useUntil } from './clocks.ts'
export { failureMessage, isNetworkFailure, toastFailure, withFailureMessage } from './failure-message.ts'
export { useDocumentVisible, useMediaQuery } from './page-state.ts'
export {
  ALONE_LEAVE_MS,
  ALONE_WARNING_MS,
  PAIR_CONNECT_WAIT_MS,
  PAIR_LEFT_GRACE_MS,
  PRESENCE_HEARTBEAT_MS,
  PRESENCE_START_JITTER_MS,
  RING_TIMEOUT_MS,
} from './timings.ts'
