import { Button } from '#design/button/button.tsx'
import { mwMarkdownClasses } from '#design/code/markdown-elements.tsx'
import { MwIcon } from '#design/icons/icon.tsx'
import { MwMessageNotice, MwMessageNoticeText } from '#design/message/notice.tsx'
import { mirrorNotice } from './mirror-notice.ts'
import type { TimelinePlace } from './project-place.ts'

type MirrorRowProps = { readonly id: string; readonly place: TimelinePlace }

/** A project's code was linked to a repository, or is no longer copied. */
export function MirrorRow({ id, place }: MirrorRowProps) {
  const { openRepository, mirrorStops, personName } = place
  const { icon, before, branch, after, link } = mirrorNotice(id, { person: personName })
  // A stop that was solved keeps its words, but there is nothing left to open.
  const isCurrent = !mirrorStops || mirrorStops.includes(id)
  return (
    <MwMessageNotice size="small" icon={<MwIcon name={icon} size="small" />}>
      <MwMessageNoticeText>
        {before}
        {branch !== undefined && <code className={mwMarkdownClasses.code}>{branch}</code>}
        {after}
        {link && '.'}
        {link && openRepository && isCurrent && (
          <>
            {' '}
            <Button
              variant="link"
              size="inline"
              aria-label={`${link}: ${before}${branch ?? ''}${after}`}
              onClick={openRepository}
            >
              {link}
            </Button>
          </>
        )}
      </MwMessageNoticeText>
    </MwMessageNotice>
  )
}
