/** A session that a developer or a test hands over in the environment, instead of signing in. */
export const resolveInjectedToken = (packaged: boolean, value = ''): string | undefined =>
  packaged ? undefined : value.trim() || undefined
