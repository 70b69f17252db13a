import type { DesignRecord } from './design-record.ts'

/** What people read of the look for infrastructure in the linked repository. */
export type ScanStatus =
  | { readonly status: 'idle' }
  | { readonly status: 'no-repository' | 'scanning' | 'error'; readonly message: string }
  | {
      readonly status: 'complete' | 'unsupported'
      readonly message: string
      readonly checkedAt: number
      /** How many resources it found. */
      readonly count: number
    }

/** A scan that runs for longer has died. */
const STALLED_AFTER_MS = 90_000

export const scanStalled = (record: DesignRecord | undefined, now: number): boolean =>
  record?.scan?.status === 'scanning' && now - record.scan.startedAt >= STALLED_AFTER_MS

export function repositoryScanStatus(
  record: DesignRecord | undefined,
  discoveryError: string | undefined,
  isStalled: boolean,
): ScanStatus {
  const scan = record?.scan
  // A first scan has no result yet that would tell the repository.
  if (!record?.repository && !scan) {
    return {
      status: 'no-repository',
      message: 'Start with a blank design or a template. Link a supported repository to discover its infrastructure.',
    }
  }
  if (discoveryError) return { status: 'error', message: discoveryError }
  if (isStalled) {
    return {
      status: 'error',
      message: 'The scan stopped responding. Retry to check the repository again. Your design is kept.',
    }
  }
  if (scan?.status === 'error') return { status: 'error', message: scan.error ?? '' }
  if (scan?.status === 'scanning') {
    return { status: 'scanning', message: 'Checking the linked repository for supported infrastructure configuration.' }
  }
  if (!scan?.result) return { status: 'idle' }
  const { status, summary, warnings, checkedAt, graph } = scan.result
  return {
    status: status === 'supported' ? 'complete' : 'unsupported',
    message: [summary, ...warnings].join(' '),
    checkedAt,
    count: graph.nodes.length,
  }
}
