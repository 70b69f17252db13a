import { AuditLogPanel } from '#src/settings/audit/audit-log-panel.tsx'
import type { ServerPageProps } from '../settings-page-props.ts'

export const ServerAuditPage = ({ server }: ServerPageProps) => <AuditLogPanel serverId={server._id} />
