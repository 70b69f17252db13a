import { MwRow } from '../layout/stacks.tsx'
import { Spinner } from './spinner.tsx'

export const examples = {
  sizes: (
    <MwRow>
      <Spinner size="small" />
      <Spinner />
      <Spinner size="large" />
    </MwRow>
  ),
}
