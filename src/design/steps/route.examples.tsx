import { Avatar, MwAvatarFallback } from '../avatar/avatar.tsx'
import { MwIcon } from '../icons/icon.tsx'
import { GenerativeLoader } from '../indicators/generative-loader.tsx'
import { Message, MwMessageAside, MwMessageAuthor, MwMessageBody, MwMessageHeader } from '../message/message.tsx'
import { MwMessageIconText } from './line-parts.tsx'
import { MwMessageRoute, MwMessageRouteGroup } from './route.tsx'

const working = <MwMessageIconText icon={<GenerativeLoader size="small" />}>Working</MwMessageIconText>
const merged = <MwMessageIconText icon={<MwIcon name="merge" size="small" />}>Merged</MwMessageIconText>

const routes = (direction: 'to' | 'from') => (
  <MwMessageRouteGroup>
    <MwMessageRoute direction={direction} title="Keep the width of the sidebar" status={working} />
    <MwMessageRoute direction={direction} title="Rename the settings of the window" status={merged} defaultOpen>
      They are called after what they are for.
    </MwMessageRoute>
    <MwMessageRoute direction={direction} title="Read them once" status={merged}>
      Text
    </MwMessageRoute>
  </MwMessageRouteGroup>
)

const reply = (
  <>
    <MwMessageRoute direction="from" title="Can somebody look at the upload before noon?" />
    <Message>
      <MwMessageAside>
        <Avatar>
          <MwAvatarFallback>ML</MwAvatarFallback>
        </Avatar>
      </MwMessageAside>
      <MwMessageBody>
        <MwMessageHeader>
          <MwMessageAuthor>Mara Lindqvist</MwMessageAuthor>
        </MwMessageHeader>
        I start with it now. The rest goes on in these threads:
        {routes('to')}
      </MwMessageBody>
    </Message>
  </>
)

export const examples = {
  'a reply that leads to threads': reply,
  'in a narrow channel': <div style={{ width: 340 }}>{reply}</div>,
  'threads above a message': routes('from'),
}
