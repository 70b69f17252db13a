import { MwGrid, MwRow } from '../layout/stacks.tsx'
import { Text } from '../type/text.tsx'
import { glyphs } from './glyphs.ts'
import { type IconName, MwIcon } from './icon.tsx'

export const examples = {
  icons: (
    <MwGrid tile="small">
      {Object.keys(glyphs).map(name => (
        <MwRow key={name}>
          <MwIcon name={name as IconName} />
          <MwIcon name={name as IconName} weight="bold" />
          <MwIcon name={name as IconName} weight="fill" />
          <Text variant="caption">{name}</Text>
        </MwRow>
      ))}
    </MwGrid>
  ),
}
