import type { ShellState } from '#bridge/shell-state.ts'
import { shortText } from '#src/lib/cut-text.ts'

export type Activity = NonNullable<ShellState['activity']>
/** What Discord takes, in its own names. */
export type DiscordActivity = ReturnType<typeof discordActivity>

const MAX_TEXT = 128
const MAX_BUTTON = 32

/** What the person's friends see. Addresses that aren't secure are left out: Discord refuses them. */
export function discordActivity(
  activity: Activity & { readonly invite?: string },
  site: { readonly download: string },
) {
  const { kind, server, since } = activity
  const icon = secure(activity.icon)
  const invite = secure(activity.invite)
  const buttons = [
    { label: kind === 'voice' ? 'Hop in the call' : shortText(`Join ${server}`, MAX_BUTTON), url: server && invite },
    { label: 'Get harborloom', url: secure(site.download) },
  ].filter(button => button.url)
  return {
    details: shortText(detailsOf(activity), MAX_TEXT),
    details_url: invite,
    state: server && kind !== 'dm' ? shortText(`in ${server}`, MAX_TEXT) : undefined,
    timestamps: { start: since },
    assets: icon ? { large_image: icon, large_text: shortText(server ?? 'harborloom', MAX_TEXT) } : undefined,
    buttons: buttons.length > 0 ? buttons : undefined,
    instance: false,
  }
}

function detailsOf({ kind, server, channel }: Activity): string {
  switch (kind) {
    case 'voice':
      return channel && server ? `In voice in ${channel}` : 'In a call'
    case 'project':
      return channel ? `Building ${channel}` : 'Building a project'
    case 'forum':
      return channel ? `Reading #${channel}` : 'Reading a forum'
    case 'text':
      return channel ? `Chatting in #${channel}` : 'Chatting'
    case 'dm':
      return 'Messaging a friend'
    case 'home':
      return 'Hanging out'
  }
}

const secure = (address = '') => (address.startsWith('https://') ? address : undefined)
