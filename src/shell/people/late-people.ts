import { lateScreen } from '#design/states/late-screen.tsx'

// Who is in a place shows a moment after the place itself.

export const MembersList = lateScreen(async () => (await import('./members-list.tsx')).MembersList)
export const ProjectPeople = lateScreen(async () => (await import('./project-people.tsx')).ProjectPeople)
export const BotCard = lateScreen(async () => (await import('./bot-card.tsx')).BotCard)
