import { visibilityPermissionChange } from '../permissions/visibility-change.ts'
import { ArchivedProjectsSetting } from './archived-projects-setting.tsx'
import { EmailDomainsSetting } from './email-domains-setting.tsx'
import { ServerGeneralSettings } from './server-general-settings.tsx'
import { ServerPublicPageSetting } from './server-public-page-setting.tsx'
import { ServerRulesSetting } from './server-rules-setting.tsx'
import { ServerVisibilitySetting } from './server-visibility-setting.tsx'

const nothing = () => {}
const done = async () => true

const general = {
  serverId: 's1',
  serverName: 'Tidepool',
  owner: true,
  onRename: done,
  onImage: done,
  onDelete: nothing,
}
const transfer = { candidates: [{ id: 'sam', name: 'Sam' }], onOffer: nothing, onWithdraw: nothing }
const page = { serverId: 's1', description: 'We walk the shore.', owner: true, onDescription: done, onAsk: nothing }

export const examples = {
  'a server of the viewer': (
    <>
      <ServerGeneralSettings {...general} transfer={transfer} />
      <ServerVisibilitySetting onPreview={visibilityPermissionChange} onConfirm={nothing} />
      <ServerPublicPageSetting {...page} isPublic link="https://example.com/s/s1" />
      <ServerRulesSetting serverId="s1" rules="Be kind." onSave={done} />
    </>
  ),
  'somebody may become its owner': (
    <ServerGeneralSettings {...general} transfer={{ ...transfer, offeredTo: { name: 'Sam', until: 0 } }} />
  ),
  'nobody else is there': <ServerGeneralSettings {...general} transfer={{ ...transfer, candidates: [] }} />,
  'company domains': (
    <EmailDomainsSetting domains={['tidepool.example']} own="shore.example" onAdd={nothing} onRemove={nothing} />
  ),
  'archived projects': (
    <ArchivedProjectsSetting
      projects={[{ id: 'p', name: 'Old map', topic: 'Before the new one' }]}
      onOpen={nothing}
      onRestore={nothing}
      onDelete={nothing}
    />
  ),
}
