import { type SyntheticEvent, useEffect, useRef } from 'react'

type PagePreviewProps = { readonly title: string; readonly html: string; readonly className?: string }

/** Somebody else's page: its scripts run, and reach nothing of this one. */
export function PagePreview({ title, html, className }: PagePreviewProps) {
  const frame = useRef<HTMLIFrameElement>(null)
  const host = previewHost()
  useEffect(() => {
    if (host) show(frame.current, html)
  }, [host, html])
  const page = host
    ? { src: host, onLoad: (event: SyntheticEvent<HTMLIFrameElement>) => show(event.currentTarget, html) }
    : { srcDoc: html }
  return (
    <iframe
      ref={frame}
      title={title}
      sandbox="allow-scripts"
      referrerPolicy="no-referrer"
      className={className}
      {...page}
    />
  )
}

/** A sandbox has no origin to name. */
const show = (frame: HTMLIFrameElement | null, html: string) => frame?.contentWindow?.postMessage(html, '*')

/** The desktop's pages forbid foreign scripts, also in their frames: there another host shows them. */
function previewHost(): string | undefined {
  const { protocol, host } = location
  return globalThis.quorvex && /^app(\.localhost)?$/.test(host)
    ? `${protocol}//${host.replace('app', 'preview')}/`
    : undefined
}
