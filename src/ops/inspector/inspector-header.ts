import type { OpsData } from '../console/ops-data.ts'
import type { OpsTarget } from '../console/ops-values.ts'
import type { OpsTone } from '../parts/tones.tsx'

export type Directory = Pick<OpsData, 'users' | 'servers' | 'tenants'>

type InspectorHeader = {
  readonly title: string
  readonly subtitle: string
  readonly status: string
  readonly tone: OpsTone
}

/** What the inspector says first of a record. */
export function inspectorHeader({ kind, id }: OpsTarget, rows: Directory): InspectorHeader {
  const unknown = { title: 'Inspector', subtitle: id, status: 'Active', tone: 'success' } as const
  if (kind === 'user') {
    const user = rows.users.find(row => row.id === id)
    if (!user) return unknown
    const state = user.status === 'banned' ? banned : active
    return { title: user.name, subtitle: `${id} · @${user.handle}`, ...state }
  }
  if (kind === 'server') {
    const server = rows.servers.find(row => row.id === id)
    if (!server) return unknown
    const subtitle = `${id} · ${server.projects} projects · ${server.bots} bots`
    const state = server.status === 'closed' ? closed : server.joinsPaused ? paused : undefined
    return { title: server.name, subtitle, ...(state ?? { status: server.kind, tone: 'success' }) }
  }
  const tenant = rows.tenants.find(row => row.id === id)
  if (!tenant) return unknown
  const state = tenant.status === 'low-credit' ? lowCredit : active
  return { title: tenant.name, subtitle: `${id} · ${tenant.serverIds.length} servers`, ...state }
}

const active = { status: 'Active', tone: 'success' } as const
const banned = { status: 'Banned', tone: 'error' } as const
const closed = { status: 'Closed', tone: 'error' } as const
const paused = { status: 'Joins paused', tone: 'warning' } as const
const lowCredit = { status: 'Low credit', tone: 'warning' } as const
