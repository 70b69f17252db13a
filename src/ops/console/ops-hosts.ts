/** What the console calls the places that it writes to and reads about. */
export const opsHosts = {
  production: import.meta.env.VITE_OPS_PRODUCTION_HOST || 'harborloom.com',
  development: import.meta.env.VITE_OPS_DEVELOPMENT_BACKEND || 'harborloom-dev',
  /** Where visits are counted. */
  marketing: import.meta.env.VITE_MARKETING_HOST || 'harborloom.com',
} as const
