/** What the console calls the two places that its changes can reach. */
export const opsHosts = {
  production: import.meta.env.VITE_OPS_PRODUCTION_HOST || 'harborloom.com',
  development: import.meta.env.VITE_OPS_DEVELOPMENT_BACKEND || 'harborloom-dev',
} as const
