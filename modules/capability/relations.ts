/** What can be granted on a server to a person, a bot or a role. */
export const capabilityRelations = [
  'can_manage_server',
  'can_manage_roles',
  'can_view_audit_log',
  'can_manage_channels',
  'can_kick',
  'can_ban',
  'can_timeout',
  'can_manage_messages',
  'can_moderate_voice',
  'can_manage_call_summaries',
  'can_manage_emoji',
  'can_schedule_bot_work',
  'can_manage_github',
  'can_create_projects',
  'can_invite',
  'can_ask_bots',
  'can_create_bots',
  'can_manage_bots',
  'can_stop_bots',
  'can_manage_environments',
  'can_manage_secrets',
  'can_manage_connectors',
  'can_preview_apps',
  'can_publish_apps',
  'can_approve_steps',
  'can_manage_invites',
  'can_spend_server_credits',
] as const

/** What a server's owner holds without being asked. */
export const ownerRelations = [
  ...capabilityRelations,
  'can_delete_server',
  'can_set_spend_limits',
  'can_set_visibility',
  'can_manage_server_wallet',
] as const
