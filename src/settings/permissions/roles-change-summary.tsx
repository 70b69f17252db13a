import { MwStack } from '#design/layout/stacks.tsx'
import { Text } from '#design/type/text.tsx'
import { type Permission, permissionWords } from './permission-labels.ts'
import type { VisibilityChange } from './visibility-change.ts'

const ROLES = [
  ['member', 'Members'],
  ['moderator', 'Moderators'],
] as const

export function RolesChangeSummary({ change }: { readonly change: VisibilityChange }) {
  // What every member can do, moderators can too.
  const isLost = (permission: Permission) => !change.member.on.includes(permission)
  const lines = ROLES.flatMap(([role, people]) => [
    ...change[role].off.filter(isLost).map(permission => `${people} can't ${permissionWords(permission)}`),
    ...change[role].on.map(permission => `${people} can ${permissionWords(permission)}`),
  ])
  if (lines.length === 0) return <Text as="p">Nothing changes for members.</Text>
  return (
    <MwStack as="ul" gap={1} padding={0}>
      {lines.map(line => (
        <Text key={line} as="li">
          {line}
        </Text>
      ))}
    </MwStack>
  )
}
