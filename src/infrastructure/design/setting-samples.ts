/** Settings that a person can put the own ones in place of; each passes its own check. */
export const samples = {
  domain: 'app.example.com',
  external: 'https://api.example.com',
  email: 'hello@example.com',
} as const
