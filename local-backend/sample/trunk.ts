import type { Change } from '#modules/change/data.ts'
import { health } from '#modules/health/contract.ts'
import { landChange } from '../places/landed-changes.ts'
import type { Sample } from './parts.ts'
import type { Name } from './people.ts'

type Landing = Pick<Change, 'title' | 'summary' | 'branch' | 'sha' | 'state'> &
  Partial<Change> & { readonly by: Name; readonly hoursAgo: number }

const CHANGES: readonly Landing[] = [
  {
    title: 'Keep finds in a queue until they are sent',
    summary: 'Finds are written to the phone first and leave it in batches of 50.',
    branch: 'offline-queue',
    sha: '7d40c1e2b96f',
    state: 'verified',
    by: 'jonas',
    hoursAgo: 76,
    pullRequestNumber: 41,
    pullRequestUrl: 'https://github.com/tidepool/app/pull/41',
    files: [
      {
        path: 'src/sync/queue.ts',
        additions: 9,
        deletions: 1,
        patch: `@@ -1,4 +1,12 @@
 import { storage } from '../storage.ts'
 
-export const push = (finds: Find[]) => api.push(finds)
+const BATCH = 50
+
+export async function push(finds: Find[]) {
+  await storage.add(finds)
+  for (let waiting = await storage.next(BATCH); waiting.length > 0; waiting = await storage.next(BATCH)) {
+    await api.push(waiting)
+    await storage.remove(waiting)
+  }
+}`,
      },
    ],
    triage: {
      needsReview: false,
      summary: 'Adds a queue with tests; nothing else calls the old way any more.',
      model: 'tesk',
      runtimeBehavior: 0.7,
      sensitiveSurface: 0.1,
      weakensChecks: 0,
      blastRadius: 1.5,
    },
    guide: {
      whatLanded: ['Finds survive without signal', 'They are sent in batches of 50'],
      worthKnowing: ['A find is removed only after the answer has come, so a batch may be sent twice.'],
      chapters: [
        {
          title: 'First to the phone',
          prose: 'Every find is stored before anything is sent. What is stored is what will be sent.',
          files: ['src/sync/queue.ts'],
        },
      ],
    },
  },
  {
    title: 'Show a cloud on finds that aren’t sent yet',
    summary: 'The mark from the design channel, in both themes.',
    branch: 'cloud-mark',
    sha: '19ab3f70dd52',
    state: 'landed',
    by: 'tom',
    hoursAgo: 19,
    pullRequestNumber: 44,
    pullRequestUrl: 'https://github.com/tidepool/app/pull/44',
    files: [
      {
        path: 'src/map/mark.tsx',
        additions: 2,
        deletions: 1,
        patch: `@@ -8,3 +8,4 @@ export function Mark({ find }: Props) {
   return (
-    <Ring dashed={!find.sent}>
+    <Ring>
+      {find.sent ? null : <Cloud />}`,
      },
    ],
  },
  {
    title: 'Make the key of a photo when it is taken',
    summary: 'A photo that was taken without signal was stored twice when the app had been closed in between.',
    branch: 'photo-key',
    sha: 'c05e88a1f4b3',
    state: 'attention',
    by: 'tom',
    hoursAgo: 1.5,
    pullRequestNumber: 45,
    pullRequestUrl: 'https://github.com/tidepool/app/pull/45',
    files: [
      {
        path: 'src/photos/take.ts',
        additions: 1,
        deletions: 1,
        patch: `@@ -3,3 +3,3 @@ export async function take() {
   const photo = await camera.take()
-  return storage.add(photo)
+  return storage.add({ ...photo, key: newKey() })
 }`,
      },
      { path: 'src/photos/upload.ts', additions: 0, deletions: 2 },
    ],
    findings: [
      {
        severity: 'medium',
        summary: 'Photos that were taken before the update have no key and are skipped.',
        path: 'src/photos/upload.ts',
        line: 12,
      },
    ],
    triage: {
      needsReview: true,
      summary: 'Changes what is uploaded; old photos aren’t covered by a test.',
      model: 'marlo',
      runtimeBehavior: 0.8,
      sensitiveSurface: 0.2,
      weakensChecks: 0.1,
      blastRadius: 2,
    },
  },
]

const PULSES = [12, 6, 3, 1, 0.5, 0.1]

/** What landed on main, and how main is since. */
export function fillTrunk({ call, change, serverId, projectId: placeId, idOf, hoursAgo }: Sample) {
  const landed = CHANGES.map(({ by, hoursAgo: hours, ...landing }) => {
    const more = { placeId, base: 'main', landedBy: idOf(by), repository: 'tidepool/app' }
    return change(context => landChange(context, { ...more, ...landing }), hoursAgo(hours))
  })

  const mara = idOf('mara')
  const place = `server:${serverId}`
  const report = (fingerprint: string, title: string, summary: string, hours: number) => {
    const error = { placeId: place, fingerprint, title, summary, source: 'worker', statusCode: 500 } as const
    call(mara, health, 'reportError', error, hoursAgo(hours))
  }
  report('tiles-timeout', 'Map tiles time out', 'The tile server needed more than 10 seconds.', 13)
  for (const [index, hours] of PULSES.entries()) {
    const at = hoursAgo(hours)
    const since = hoursAgo(PULSES[index - 1] ?? 24).toISOString()
    const changeIds = landed
      .filter(({ landedAt }) => landedAt > since && landedAt <= at.toISOString())
      .map(({ id }) => id)
    const isFine = changeIds.length === 0
    const latencyMs = 80 + index * 7
    const pulse = {
      placeId: place,
      cause: isFine ? ('timer' as const) : ('deploy' as const),
      sha: landed.findLast(({ landedAt }) => landedAt <= at.toISOString())?.sha,
      status: isFine ? ('healthy' as const) : ('warning' as const),
      summary: isFine ? 'All checks pass.' : 'The checks pass. One finding waits for somebody to look at it.',
      checks: [
        { name: 'Web app', kind: 'http' as const, ok: true, statusCode: 200, latencyMs },
        { name: 'Sync', kind: 'rpc' as const, ok: true, latencyMs: latencyMs * 2 },
        { name: 'Types and tests', kind: 'mechanical' as const, ok: true },
      ],
      signals: { workerErrors: isFine ? 0 : 3, clientErrors: index % 3, p95LatencyMs: 240 + index * 12 },
      changeIds,
    }
    call(mara, health, 'recordPulse', pulse, at)
  }
  report('photo-without-key', 'Photos without a key are refused', 'They were taken before the update.', 0.05)
}
