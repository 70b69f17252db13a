const SENSITIVE_ENV_RE = /SECRET|TOKEN|KEY|PASSWORD|PASSWD|^(?:AWS|CLOUDFLARE|SENTRY|GITHUB)_/i

type Environment = Readonly<NodeJS.ProcessEnv>

/** What a command may know of the helper's environment, and the values that it must not print. */
export function sanitizeRunnerEnv(environment: Environment) {
  const env: NodeJS.ProcessEnv = { GIT_TERMINAL_PROMPT: '0' } // nobody could answer
  const secretValues: string[] = []
  for (const [name, value] of Object.entries(environment)) {
    if (!SENSITIVE_ENV_RE.test(name)) env[name] = value
    else if (value) secretValues.push(value)
  }
  return { env, secretValues }
}

/** The program that runs a command line, and what to start it with. */
export function shellOf(command: string, platform: NodeJS.Platform, { ComSpec, SHELL }: Environment) {
  // With /s the outer quotes are taken off, and the rest arrives as it was written.
  if (platform === 'win32') return { program: ComSpec || 'cmd.exe', args: ['/d', '/s', '/c', `"${command}"`] }
  return { program: SHELL || '/bin/sh', args: ['-lc', command] }
}
