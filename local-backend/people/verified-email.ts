import { Refusal } from '../server/endpoint.ts'

/** For what asks for an address that is known to be the person's own. The pages offer to verify it. */
export const verifyEmailFirst = () => new Refusal(403, 'NEEDS_VERIFIED_EMAIL', 'Verify your email first')
