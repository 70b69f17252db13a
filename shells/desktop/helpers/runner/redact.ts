import { redactCredentials, replaceSecrets } from '../../../backend/redaction.ts'

/** Removes secrets from what a command prints. Addresses and e-mail addresses are what it was asked for. */
export const redactRunnerText = (text: string, secretValues: readonly string[]): string =>
  redactCredentials(replaceSecrets(text, secretValues))
