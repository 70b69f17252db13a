import { change as contract } from '#modules/change/contract.ts'
import type { Change as Landed } from '#modules/change/data.ts'
import { recordsOf } from '../records/records.ts'
import type { Change } from '../server/change.ts'

export const landedChanges = recordsOf(contract, 'Change', { newestBy: 'landedAt' })

type Landing = Pick<Landed, 'placeId' | 'branch' | 'base' | 'title' | 'sha' | 'landedBy'> & Partial<Landed>

/** Records what reached a trunk. The sums of its lines follow from its files. */
export function landChange(change: Change, { files = [], ...landing }: Landing): Landed {
  const sum = (side: 'additions' | 'deletions') => files.reduce((total, file) => total + file[side], 0)
  const counted = { files, additions: sum('additions'), deletions: sum('deletions') }
  const fresh = { summary: '', findings: [], landedAt: change.now }
  return landedChanges.make(change, { ...fresh, ...counted, ...landing }, 'landed')
}
