import { numberFlag, stringFlag } from '../console/ops-values.ts'

type Flags = Parameters<typeof numberFlag>[0]

/** The monthly hours of a server without an override. */
export const voiceCapHours = (flags: Flags): number => numberFlag(flags, 'voice-cap-hours', 50)

/** How far, in percent either way, a day's bill may be off. */
export const chargeGapShare = (flags: Flags): number => numberFlag(flags, 'charge-gap-share', 5)

export const hourlySignupLimit = (flags: Flags): number => numberFlag(flags, 'signup-limit-per-hour', 10)

export type DecisionGateway = 'vercel' | 'cloudflare'

/** The one that is asked first. */
export const decisionGateway = (flags: Flags): DecisionGateway =>
  stringFlag(flags, 'decision-gateway', 'vercel') === 'cloudflare' ? 'cloudflare' : 'vercel'
