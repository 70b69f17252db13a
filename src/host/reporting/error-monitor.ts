/** Reports the page's errors where the main process monitors errors. Its client is large, so it comes later. */
export async function startErrorMonitor(): Promise<void> {
  if (!('__SENTRY_IPC__' in globalThis)) return
  const { startSentry } = await import('./sentry.ts')
  startSentry()
}
