import * as stylex from '@stylexjs/stylex'
import { LinkButton } from '#design/button/link-button.tsx'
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
  const end = link ? `${after}.` : after
  const stop = branch !== undefined && end.startsWith('.') ? '.' : ''
  return (
    <MwMessageNotice size="small">
      <MwMessageNoticeText icon={<MwIcon name={icon} size="small" />}>
        {before}
        {branch !== undefined && (
          <span {...stylex.props(styles.whole)}>
            <code className={mwMarkdownClasses.code}>{branch}</code>
            {stop}
          </span>
        )}
        {end.slice(stop.length)}
        {link && openRepository && isCurrent && (
          <>
            {' '}
            <LinkButton aria-label={`${link}: ${before}${branch ?? ''}${after}`} onClick={openRepository}>
              {link}
            </LinkButton>
          </>
        )}
      </MwMessageNoticeText>
    </MwMessageNotice>
  )
}

const styles = stylex.create({
  // A name that fits on a line isn't broken at its hyphens, nor parted from its full stop.
  whole: { display: 'inline-block', maxWidth: '100%' },
})
