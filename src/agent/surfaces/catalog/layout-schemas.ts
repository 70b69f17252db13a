import { action, childList, choice, dynamicBoolean, dynamicString, flag, object, part, text } from './part-schema.ts'

const children = childList('The ids of the parts inside, in order.')

export const avatar = {
  name: text('Whose it is. The first letter shows for a person.'),
  'kind?': choice(['person', 'bot']),
  'tone?': choice(['amber', 'teal']),
  'presence?': choice(['online', 'idle', 'busy']),
  'working?': flag('A bot doing work right now.'),
}

const badgeVariant = choice(['secondary', 'success', 'warning', 'destructive'])
export const badge = { label: text(), 'variant?': badgeVariant }

export const layoutSchemas = {
  Stack: part('Parts in a column. The default way to group.', {
    children,
    'gap?': choice(['tight', 'loose'], 'Leave out for the usual gap.'),
  }),
  Row: part('Parts side by side: buttons, a badge beside text.', { children, 'justify?': choice(['between', 'end']) }),
  Card: part("A surface that groups one subject. Don't put a Card in a Card.", {
    'title?': dynamicString('A short name for what the card holds.'),
    'description?': dynamicString('One line under the title.'),
    'icon?': choice(
      [
        'pullRequest',
        'merge',
        'commit',
        'branch',
        'deploy',
        'bug',
        'database',
        'ticket',
        'spend',
        'globe',
        'activity',
        'terminal',
        'alert',
        'person',
        'file',
        'search',
      ],
      'What kind of thing the card reports, on a soft tile before the title and the line under it.',
    ),
    'tone?': choice(
      ['neutral', 'success', 'warning', 'destructive', 'accent'],
      'For the icon, when the subject has a state and no badge says it: success for an open or merged pull request, destructive for a failed check.',
    ),
    'avatar?': object(avatar, 'For a card about one person or bot, in place of the icon.'),
    'reference?': dynamicString('An id after the title, in small print: #412 or LS-41.'),
    'badge?': object(
      badge,
      "The subject's state in a word or two, at the end of the title's line: Open, Merged, Live.",
    ),
    'source?': object(
      {
        from: text('The system or the person the data came from: GitHub, Nora Lindqvist.'),
        'time?': text('When it was read, as written: 2 min ago.'),
        'dateTime?': text('The exact time, ISO 8601.'),
        'kind?': choice(
          ['read', 'claim'],
          'read (the default) for data read from the system that owns it. claim when an agent or a person reported it and nothing has checked it.',
        ),
      },
      "Where the data came from and how fresh it is, at the card's foot. Send it with anything read from another system: a pull request, a check, a deploy, a query.",
    ),
    'actions?': childList("The ids of the card's Buttons, drawn at its foot. One primary at most, last."),
    children,
  }),
  Heading: part('A heading for a group of parts outside a Card.', {
    text: dynamicString('The heading.'),
    'level?': choice(['h2', 'h3']),
  }),
  Text: part('A line or a paragraph.', {
    text: dynamicString('The words.'),
    'variant?': choice(
      ['body', 'metadata', 'caption'],
      'metadata for times, counts and other small print. caption with muted for a label over a group of parts: Checks, Files changed.',
    ),
    'muted?': flag('Secondary text.'),
  }),
  Badge: part("A short status or count. Color says status, so leave it secondary when there's none.", {
    label: dynamicString('One or two words.'),
    'variant?': badgeVariant,
  }),
  Button: part('An action. One primary Button per surface; the rest are secondary or ghost.', {
    label: dynamicString('A verb and what it acts on: Send invite, Retry deploy.'),
    'enabled?': dynamicBoolean(
      'Optional availability binding. When supplied, only true enables the action; missing, null or non-boolean data disables it. Omit when the action has no availability condition.',
    ),
    'variant?': choice(['primary', 'secondary', 'ghost', 'destructive']),
    'confirm?': text(
      'One sentence on what happens, for an action that deletes, discards or sends. Another agent using the screen is asked to check with a person first.',
    ),
    action: action("The event sent back when it's pressed."),
  }),
  Callout: part('A message in the page: something happened or needs attention.', {
    title: dynamicString('What happened, in a few words.'),
    'description?': dynamicString('What it means or what to do.'),
    'variant?': choice(['default', 'information', 'success', 'warning', 'destructive']),
  }),
  Separator: part('A rule between two groups in one surface. A gap is often enough.'),
}
