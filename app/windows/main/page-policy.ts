import { PREVIEW_HOST } from './preview-host.ts'

/** What the application's own pages may ask the system for. */
export const PAGE_PERMISSIONS: readonly string[] = [
  'media',
  'display-capture',
  'notifications',
  'fullscreen',
  'clipboard-sanitized-write',
]

/** The Content-Security-Policy of the pages: their own scripts, and data from secure sites and the backend. */
export function contentSecurityPolicy(backend: string): string {
  const { origin, protocol, host } = new URL(backend)
  const sockets = `${protocol === 'https:' ? 'wss:' : 'ws:'}//${host}`
  return [
    "default-src 'self' app:",
    "script-src 'self' app: blob: 'wasm-unsafe-eval'",
    "worker-src 'self' app: blob:",
    "style-src 'self' 'unsafe-inline' app:",
    "font-src 'self' app: data:",
    `img-src 'self' app: data: blob: https: ${origin}`,
    `media-src 'self' app: blob: https: ${origin}`,
    `connect-src 'self' app: https: wss: blob: data: ${origin} ${sockets}`,
    `frame-src https: app://${PREVIEW_HOST}`,
  ].join('; ')
}
