import { Text } from '../type/text.tsx'
import { Disclosure, MwDisclosurePanel, MwDisclosureTrigger } from './disclosure.tsx'

const more = (open: boolean) => (
  <Disclosure defaultOpen={open}>
    <MwDisclosureTrigger>Webhook and credentials</MwDisclosureTrigger>
    <MwDisclosurePanel>
      <Text>What few people need</Text>
    </MwDisclosurePanel>
  </Disclosure>
)

export const examples = { closed: more(false), open: more(true) }
