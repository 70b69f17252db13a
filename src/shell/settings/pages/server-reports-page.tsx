import { ReportsPanel } from '#src/settings/reports/reports-panel.tsx'
import type { ServerPageProps } from '../settings-page-props.ts'

export const ServerReportsPage = ({ workspace, server }: ServerPageProps) => (
  <ReportsPanel serverId={server._id} can={workspace.can} />
)
