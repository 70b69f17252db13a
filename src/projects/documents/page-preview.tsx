type PagePreviewProps = { readonly title: string; readonly html: string; readonly className?: string }

/** Somebody else's page: its scripts run, and reach nothing of this one. */
export const PagePreview = ({ title, html, className }: PagePreviewProps) => (
  <iframe title={title} srcDoc={html} sandbox="allow-scripts" referrerPolicy="no-referrer" className={className} />
)
