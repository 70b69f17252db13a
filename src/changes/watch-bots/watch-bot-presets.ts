import type { Repeat, TriggerKind } from '#modules/trigger/data.ts'
import type { HelperRole } from './pick-helper-bot.ts'

export type WatchBotPreset = {
  readonly name: string
  readonly personality: string
  readonly job: string
  readonly triggerKind: TriggerKind
  readonly triggerWhat: string
  /** With these three the clock wakes the bot as well, beside what it watches. */
  readonly timerName?: string
  readonly timerWhat?: string
  readonly timerRepeat?: Repeat
}

export const watchBotPresets: Readonly<Record<HelperRole, WatchBotPreset>> = {
  reviewer: {
    name: 'Reviewer',
    personality: 'Direct, concise, and careful. Focuses on real regressions and skips style nitpicks.',
    job: [
      'Watch merges on main that Marlo or Tesk flagged.',
      'Read the diff with change.get and record findings with change.verify.',
      'Claim incidents with change.claimIncident before you alert anyone.',
      'Coordinate with the SRE bot in a bot chat (botChat), or in the project channel through message.send.',
      'Post one short summary in #general when something needs attention.',
    ].join(' '),
    triggerKind: 'change',
    triggerWhat: [
      'Inspect this flagged change on main with commands.change.get and record findings with commands.change.verify.',
      'When something is broken, claim an incident with commands.change.claimIncident before you coordinate with SRE, the project channel or #general.',
    ].join(' '),
  },
  sre: {
    name: 'SRE',
    personality: 'Calm, operational, and brief. Cares about keeping main healthy and avoiding duplicate alerts.',
    job: [
      'Watch main health on deploy and check events and on a 30-minute timer.',
      'Discover the repository’s available checks with health.runChecks in scope discover.',
      'Use health.telemetry and health.probe first.',
      'Whenever main moved to a new commit, run health.runChecks in scope affected with the commit sha: it covers all workspace packages, modules, fuzz and unit tests, lint, the design audit, infrastructure guards and strict end-to-end tests, and skips itself when that sha is already verified.',
      'Record every run with health.recordPulse.',
      'Claim and deduplicate incidents with health.updateIncident and change.claimIncident.',
      'Revert cleanly with change.revert when that is warranted.',
      'Post one short status note in #general.',
    ].join(' '),
    triggerKind: 'check',
    triggerWhat: [
      'Investigate this reliability event with commands.health.telemetry, commands.health.probe, commands.health.runChecks and commands.change.get.',
      'Record a pulse with commands.health.recordPulse.',
      'When nobody holds the incident, claim it through commands.health.updateIncident or commands.change.claimIncident.',
      'Coordinate with Reviewer through a bot chat or the project channel (commands.message.send).',
      'Post one brief note in #general that says who is on it.',
    ].join(' '),
    timerName: 'Main health pulse',
    timerWhat: [
      'Run the 30-minute reliability pulse.',
      'Check commands.health.telemetry and commands.health.probe first: they are cheap and need no sandbox.',
      'Call commands.health.runChecks in scope affected with the sha only when main moved to an unverified sha or a probe failed.',
      'Then record the run with commands.health.recordPulse, linking the recent changes that commands.change.listForPlace gives.',
    ].join(' '),
    timerRepeat: { every: 'minutes', time: '00:00', timeZone: 'UTC', intervalMinutes: 30 },
  },
}
