import { json, type Routes } from '../server/endpoint.ts'

const FLAGS = [
  {
    key: 'changes',
    label: 'Changes',
    surface: 'Server sidebar',
    description: 'Show post-merge change history, reading guides, and revert controls in the sidebar.',
  },
  {
    key: 'health',
    label: 'Main health',
    surface: 'Server sidebar',
    description: 'Show SRE reliability pulses, golden-signal telemetry, and incident tracking in the sidebar.',
  },
  {
    key: 'infrastructure',
    label: 'Infrastructure',
    surface: 'Project panel',
    description: 'Show the Infrastructure tab and Cloudflare topology tools inside projects.',
  },
]

/** Everything is on here, and can be switched off in the developer tools. */
export const flagRoutes: Routes = {
  'GET /api/flags': () =>
    json({
      flags: FLAGS.map(flag => ({ ...flag, value: true, defaultValue: false, source: 'flagship' })),
      environment: 'development',
    }),
}
