import { use, useMemo } from 'react'
import { useRouteIds } from '#src/navigation/navigation.ts'
import { threadPath } from '#src/navigation/thread-paths.ts'
import { useMemberLook } from '#src/people/looks/member-look.ts'
import { placeLocalId } from '#src/places/directory/place-id.ts'
import { AppNavigateContext } from '../text/app-navigate-context.ts'
import { ProjectPlaceContext, type TimelinePlace } from './project-place.ts'

/** What the rows of a project, channel or direct chat know of their surroundings. */
export function useTimelinePlace(projectId: string, inThread: boolean): TimelinePlace {
  const around = use(ProjectPlaceContext)
  const lookOf = useMemberLook()
  const { sid = '' } = useRouteIds()
  const navigate = use(AppNavigateContext)
  return useMemo(() => {
    // One of both may say which kind of place it is.
    const own = around && placeLocalId(around.id) === placeLocalId(projectId) ? around : undefined
    const { name: projectName = 'This project', botName, openRepository, readOnly, mirrorStops } = own ?? {}
    return {
      projectId,
      projectName,
      botName,
      openRepository,
      readOnly,
      mirrorStops,
      serverId: sid === 'dms' ? '' : sid,
      personName: id => lookOf(id, 'Someone').name,
      open: path => navigate?.(path),
      threadPath,
      inThread,
    }
  }, [around, projectId, lookOf, sid, navigate, inThread])
}
