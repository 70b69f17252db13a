/** The place of one of a project's threads. It lies inside the project's own place, whose id is the project's. */
export function threadPlaceId(projectId: string, threadId: string): string {
  if (!projectId || projectId.includes('/') || !threadId) {
    throw new Error('A thread place needs a project id with no slash and a thread id')
  }
  return `${projectId}/thread/${threadId}`
}

/** The project that a place is or lies in. Places of other kinds come back as they are. */
export const projectOfPlace = (placeId: string): string => placeId.split('/', 1)[0] ?? placeId

/** Named by a read that is about no place in particular. */
export const EVERYWHERE_PLACE = 'everywhere'
