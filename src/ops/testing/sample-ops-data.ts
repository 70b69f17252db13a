import type { OpsData } from '../console/ops-data.ts'

const at = '2026-03-14T10:00:00.000Z'
const money = { comped: false, creditsUsd: 120, spend30dUsd: 48.5 }
const noTenant = { tenantId: null, tenantName: '' }
const hours = Array.from({ length: 24 }, (_, hour) => hour)

const flag = (key: string, kind: 'number' | 'string' | 'rollout', value: number | string) => ({
  key,
  kind,
  description: `What ${key} does`,
  value,
  defaultValue: value,
  updatedBy: 'mara',
  updatedAt: at,
})

const mara: OpsData['users'][number] = {
  id: 'u1',
  handle: 'mara',
  name: 'Mara Lindqvist',
  email: 'mara@tidepool.example',
  tenantId: 't1',
  tenantName: 'Tidepool',
  status: 'active',
  operator: true,
  ...money,
  sessions: 2,
  client: 'Desktop 1.4.0',
  ownedServerIds: ['s1'],
  lastActiveAt: at,
}
const ben: OpsData['users'][number] = {
  ...mara,
  ...noTenant,
  id: 'u2',
  handle: 'ben',
  name: 'Ben Okafor',
  email: 'ben@mail.example',
  operator: false,
  creditsUsd: 5,
  ownedServerIds: [],
}
const cy = { ...ben, id: 'u3', handle: 'cy', name: 'Cy', status: 'banned', banReason: 'Signup spam' } as const

const tidepool: OpsData['servers'][number] = {
  id: 's1',
  name: 'Tidepool',
  tenantId: 't1',
  tenantName: 'Tidepool',
  kind: 'business',
  ownerId: 'u1',
  ownerHandle: 'mara',
  members: 7,
  projects: 2,
  bots: 1,
  voiceHours: 38,
  voiceCapOverride: null,
  spend30dUsd: 48.5,
  joinsPaused: true,
  status: 'open',
  lastActiveAt: at,
}
const shore = {
  ...tidepool,
  ...noTenant,
  id: 's2',
  name: 'Shore Watchers',
  kind: 'community',
  voiceHours: 130,
  voiceCapOverride: 100,
  status: 'closed',
  closeReason: 'Asked by its owner',
} as const

const error: OpsData['errors'][number] = {
  id: 'e1',
  externalId: 'HARBOR-118',
  title: 'TypeError: find.photo is undefined',
  culprit: 'src/photos/upload.ts:12',
  surface: 'worker',
  level: 'error',
  release: '1.4.0',
  isNew: true,
  events: 23,
  users: 9,
  frame: 'at upload (src/photos/upload.ts:12:18)',
  hourlyCounts: hours.map(hour => (hour === 22 ? 30 : 1)),
  status: 'open',
  lastSeenAt: at,
}

const run: OpsData['triage']['items'][number] = {
  id: 'r1',
  changeId: 'change-1',
  title: 'Draw marks in one layer',
  gateway: 'vercel',
  fallback: false,
  latencyMs: 820,
  verdict: 'verified',
  runtimeScore: 0.25,
  sensitiveScore: 0.1,
  checksScore: 0.9,
  blastScore: 1,
  at,
}

const series = hours.slice(0, 7).map(day => ({ day: `2026-03-0${day + 1}`, current: 40 + day, previous: 35 + day }))

/** What a busy service answers. */
export const sampleOpsData: OpsData = {
  overview: {
    openErrors: 1,
    newRegressionCount: 1,
    triageP95Ms: 2400,
    timeoutRescues: 1,
    activeFlags: [],
    attention: [
      {
        id: 'a1',
        severity: 'warning',
        title: 'Shore Watchers is over its cap',
        detail: '130 of 100 hours',
        targetKind: 'server',
        targetId: 's2',
      },
    ],
    auditCount: 1,
  },
  flags: [
    flag('health', 'rollout', 25),
    flag('decision-gateway', 'string', 'vercel'),
    flag('voice-cap-hours', 'number', 60),
    flag('charge-gap-share', 'number', 5),
    flag('signup-limit-per-hour', 'number', 0),
  ],
  errors: [
    error,
    { ...error, id: 'e2', externalId: 'HARBOR-102', surface: 'web', status: 'resolved', isNew: false, events: 1041 },
  ],
  hourlyErrorTotals: hours.map(hour => hour + 5),
  triage: {
    items: [run, { ...run, id: 'r2', gateway: 'cloudflare', fallback: true, latencyMs: 2400, fallbackMs: 900 }],
    p50Ms: 820,
    p95Ms: 2400,
    primaryCount: 1,
    fallbackCount: 1,
    timeoutRescues: 1,
  },
  audit: [
    {
      id: 'l1',
      actorId: 'u1',
      category: 'flag',
      targetKey: 'health',
      summary: 'Updated a flag',
      fromValue: '10',
      toValue: '25',
      reason: 'More servers asked for it',
      at,
    },
  ],
  users: [mara, ben, cy],
  servers: [tidepool, shore],
  tenants: [
    {
      id: 't1',
      name: 'Tidepool',
      domains: ['tidepool.example'],
      plan: 'Business',
      seats: 9,
      seatCap: 10,
      serverIds: ['s1'],
      status: 'active',
      ...money,
    },
  ],
  telemetry: {
    billingDrift: [
      { day: '2026-03-13', driftPct: -1.3, oursUsd: 39, billedUsd: 40, provider: 'cloudflare' },
      { day: '2026-03-14', driftPct: 6.2, oursUsd: 42, billedUsd: 40, provider: 'cloudflare' },
    ],
    voiceServers: [
      { serverId: 's2', name: 'Shore Watchers', usedHours: 130, capHours: 100, over: true, near: false },
      { serverId: 's1', name: 'Tidepool', usedHours: 38, capHours: 60, over: false, near: false },
    ],
    signupHourly: hours.map(hour => ({
      hour: `2026-03-14T${String(hour).padStart(2, '0')}:00:00.000Z`,
      count: hour % 5,
    })),
    growth: {
      windowDays: 7,
      totalAccounts: 12_400,
      newAccounts: 310,
      priorAccounts: 280,
      activeSenders: 4100,
      series,
      funnel: [
        { label: 'Made an account', count: 310, stepPct: 100, overallPct: 100 },
        { label: 'Wrote a message', count: 155, stepPct: 50, overallPct: 50 },
      ],
      surfaces: [{ source: 'Desktop', accounts: 900, messages: 45_000, sharePct: 80 }],
      marketing: {
        configured: true,
        visitors: 1500,
        priorVisitors: 1000,
        pageviews: 4200,
        series,
        referrers: [
          { referrer: 'news.example', visitors: 300, pageviews: 500, sharePct: 66 },
          { referrer: 'blog.example', visitors: 150, pageviews: 200, sharePct: 34 },
        ],
      },
    },
    heartbeats: [
      {
        id: 'voice',
        label: 'Voice',
        summary: '99.2%',
        cells: (['operational', 'degraded', 'down', 'empty'] as const).map((status, hour) => ({
          id: status,
          status,
          label: `0${hour}:00`,
          detail: status === 'degraded' ? 'Slow for 12 minutes' : '',
        })),
      },
    ],
  },
}
