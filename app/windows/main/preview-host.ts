import type { HostDocument } from '../../runtime/page-files.ts'

export const PREVIEW_HOST = 'preview'

/**
 * Shows pages that people and bots wrote. A frame inherits the policy of the page around it, under which none of
 * their scripts would run; here they do, in a sandbox that reaches nothing of the application.
 */
export const previewDocument: HostDocument = {
  csp: "default-src 'unsafe-inline' 'unsafe-eval' https: data: blob:",
  html: `<!doctype html>
<meta charset="utf-8">
<style>iframe { position: fixed; inset: 0; width: 100%; height: 100%; border: 0 }</style>
<iframe sandbox="allow-scripts" referrerpolicy="no-referrer"></iframe>
<script>
  addEventListener('message', ({ source, data }) => {
    if (source === parent) document.querySelector('iframe').srcdoc = data
  })
</script>
`,
}
