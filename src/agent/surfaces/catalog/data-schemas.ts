import { avatar, badge } from './layout-schemas.ts'
import {
  action,
  choice,
  dynamicNumber,
  dynamicString,
  flag,
  list,
  number,
  object,
  orBinding,
  part,
  rows,
  text,
} from './part-schema.ts'

const TONES = ['neutral', 'success', 'warning', 'destructive', 'accent']
const isoTime = text('The exact time, ISO 8601.')

export const dataSchemas = {
  Progress: part('How far a task has come.', {
    label: dynamicString('What is in progress.'),
    'value?': dynamicNumber("0 to 100. Leave out when the amount isn't known."),
  }),
  Sparkline: part('A small trend, with no axes.', {
    label: dynamicString("What the trend says, for people who can't see it."),
    values: list(number(), 'The numbers, oldest first.'),
    'variant?': choice(['line', 'bar']),
    'tone?': choice(TONES),
    'min?': number('Optional lower bound shared across sibling rows.'),
    'max?': number('Optional upper bound shared across sibling rows.'),
  }),
  Chart: part(
    'Numbers over time or across categories, with axes, a legend and a tooltip: latency, deploys, usage, error rates. Use Sparkline for a trend beside a number.',
    {
      label: dynamicString('What the chart shows and over what time: Deploys per day, last 14 days.'),
      'kind?': choice(
        ['line', 'area', 'bar', 'scatter'],
        'line (the default) for a level over time, area for a volume, bar for counts per day or per category, scatter for individual observations.',
      ),
      data: orBinding(
        list({ type: 'object', additionalProperties: { type: ['string', 'number', 'null'] } }),
        'The rows, one per x value, oldest first, or a path to them.',
      ),
      x: text('The field in each row for the x axis: an ISO date, a number or a category name.'),
      series: list(
        object({
          key: text("The field in each row that holds this series' number."),
          label: text("The series' name, a word or two."),
          'tone?': choice(
            ['success', 'warning', 'destructive', 'neutral', 'accent'],
            'Only when the series is good or bad news, such as failed deploys.',
          ),
          'dashed?': flag('Draw as a dashed line for prior periods or projections.'),
        }),
        'One entry per line, area, scatter or bar segment.',
        { minItems: 1 },
      ),
      'stacked?': flag('Stack the series, for parts of a total. Bars stack by default.'),
      'unit?': choice(
        ['count', 'percent', 'ms', 'seconds', 'hours', 'bytes', 'usd'],
        'How to write the numbers. percent takes 0 to 100.',
      ),
      'size?': choice(['medium', 'small'], 'small when the chart shares a Card with other parts.'),
      'referenceLines?': list(
        object({
          axis: choice(['x', 'y']),
          value: { oneOf: [text(), number()] },
          'label?': text(),
          'tone?': choice(TONES),
          'dashed?': flag(),
        }),
        'Optional threshold or deploy marker lines.',
      ),
      'yDomain?': list(number(), 'Optional fixed [min, max] Y-axis bounds.', { minItems: 2, maxItems: 2 }),
    },
  ),
  Stat: part(
    'One headline number with its label, and how it moved: requests, error rate, spend. Put a few in a Row for a report.',
    {
      label: dynamicString('What the number counts, in a few words: Error rate.'),
      value: dynamicString('The number with its unit, as written: 0.4% or 1.2M.'),
      'change?': dynamicString('How it moved, with its sign and the period: +12% vs last week.'),
      'tone?': choice(
        ['neutral', 'success', 'warning', 'destructive'],
        "For the change. Only when it's good or bad news.",
      ),
      'trend?': list(number(), 'Recent values, oldest first, for a Sparkline beside the number.'),
    },
  ),
  Facts: part(
    "A few labelled values about one thing: a deploy's version and domain, an environment's network, a person's role.",
    {
      items: rows(
        {
          label: text('A word or two.'),
          value: dynamicString('The value, or a path to its current reading.'),
          'code?': flag('For an id, a hash, a path or a domain.'),
          'copy?': flag(
            'Adds a button that copies the value, for something people paste elsewhere: a DNS record, a link.',
          ),
        },
        'The rows, or a path to them.',
      ),
      'variant?': choice(
        ['plain', 'leaders', 'striped'],
        'How the rows hold together. leaders, the default, runs a dotted line from each label to its value at the far edge. plain sets two columns. striped fills every other row, for values long enough to wrap.',
      ),
    },
  ),
  StatusList: part('Services, connectors or checks, each with its state and a short detail.', {
    label: dynamicString('What the list holds: Production services.'),
    items: rows(
      {
        name: text(),
        'code?': flag('Set it when the name is a command, a path or an id. Leave a service or a domain as it is.'),
        status: choice(['operational', 'degraded', 'down', 'checking', 'unknown']),
        'statusLabel?': text("A word for the state when the usual one doesn't fit: Needs sign-in."),
        'detail?': text('When it was checked, or a number: 99.98%.'),
      },
      'The rows, or a path to them.',
    ),
  }),
  Timeline: part(
    "Events in order with who and when: deploy history, a ticket's changes, an audit log. Newest first unless the story reads better oldest first.",
    {
      label: dynamicString('What the events are: Deploys today.'),
      items: rows(
        {
          title: text('What happened, in a few words.'),
          'time?': text('When, as written.'),
          'dateTime?': isoTime,
          'description?': text(),
          'tone?': choice(TONES, 'accent for the one happening now.'),
        },
        'The events, or a path to them.',
      ),
    },
  ),
  LogView: part(
    "Log lines with time and level: command output, a Worker's logs, a failed check. Send the lines that matter, not the whole log.",
    {
      label: dynamicString('Whose logs and which part: Queue worker, the lines around the failure.'),
      lines: rows(
        {
          'time?': text(),
          'level?': choice(['debug', 'info', 'warn', 'error']),
          'text?': text(),
          'match?': flag('The line the answer is about.'),
          'omitted?': number('Instead of text: how many lines were left out here.'),
        },
        'The lines, or a path to them.',
      ),
    },
  ),
  Diff: part(
    'The files a change touched, with lines added and removed, and the changed lines of a file when they help.',
    {
      files: rows(
        {
          path: text(),
          additions: number(),
          deletions: number(),
          'lines?': list(
            object({ 'kind?': choice(['added', 'removed', 'context']), 'number?': number(), text: text() }),
            'A few lines around the change.',
          ),
        },
        'The files, or a path to them.',
      ),
    },
  ),
  List: part(
    'A few rows about different things, each with a title and a line under it: messages a search found, people, reports. Use Table when the rows share fields to compare.',
    {
      label: dynamicString('What the rows are: Messages that mention the launch.'),
      items: rows(
        {
          title: text('Who or what the row is.'),
          'description?': text('One line: what they said, or what it is.'),
          'meta?': text('Small print at the end of the row: a time, a channel.'),
          'avatar?': object(avatar),
          'icon?': choice(['hash', 'thread', 'file', 'person', 'ticket', 'pullRequest', 'globe', 'alert']),
          'badge?': object(badge),
          'action?': object(
            {
              label: text('A verb: Add, Invite.'),
              event: object(
                { name: text(), 'context?': { type: 'object' } },
                'The event sent back when the button is pressed.',
              ),
            },
            'A small button at the end of the row, for a card that lets a person pick any of the rows. Each row has its own.',
          ),
          'done?': object(
            { label: text('What happened: Added, Invited.') },
            "Set in an update after the row's action is done. A check and this label take the button's place.",
          ),
        },
        'The rows, or a path to them.',
      ),
    },
  ),
  StackTrace: part(
    "An error's stack trace. The app's own frames show, and each run of library frames folds behind one line.",
    {
      label: dynamicString('Which error: Stack trace of the checkout error.'),
      'message?': dynamicString("The error's own line: TypeError: Cannot read properties of undefined."),
      frames: rows(
        {
          function: text(),
          'location?': text('File, line and column: src/checkout/summary:41:22.'),
          'library?': flag("The frame is in a library, not the app's own code."),
        },
        'The frames, top first, or a path to them.',
      ),
    },
  ),
  GoalCheck: part(
    'The goals a piece of work set out to meet, each with the check that tests it and what the check found.',
    {
      label: dynamicString('Whose goals: Goals for invoice emails.'),
      items: rows(
        {
          goal: text('The goal as the person who set it wrote it.'),
          'evidence?': text('How it was checked, in a few words. Say so when nothing tests it yet.'),
          result: choice(
            ['passed', 'failed', 'running', 'unchecked'],
            "unchecked for a goal nothing tests yet. Don't call it passed.",
          ),
          'resultLabel?': text("A word for the result when the usual one doesn't fit."),
        },
        'The goals, or a path to them.',
      ),
    },
  ),
  Plan: part(
    'The steps of a piece of work in order, each with who has it and where it stands. Send it again as steps finish.',
    {
      label: dynamicString('What the plan is for: Plan for invoice emails.'),
      items: rows(
        {
          title: text('What the step does, in a few words.'),
          'detail?': text('Who has the step.'),
          state: choice(
            ['done', 'working', 'waiting', 'queued'],
            "waiting for a step that can't go on until a person acts.",
          ),
          'stateLabel?': text('What a working step is doing now, or what a waiting step needs: Waiting on your pick.'),
        },
        'The steps in order, or a path to them.',
      ),
    },
  ),
  Choice: part(
    'Two to four options for a person to pick one from, each with the same few facts to compare. Use it when the next step is theirs to decide.',
    {
      label: dynamicString('The question in a few words: How invoices are sent.'),
      options: list(
        object({
          id: text("Sent back as option when it's picked."),
          title: text("The option's name, unique in the choice."),
          'description?': text('One line on what picking it means.'),
          'facts?': list(
            object({ label: text(), value: text() }),
            'The values to compare. Use the same labels in the same order on each option.',
          ),
          'recommended?': flag("The one you'd pick. One at most."),
        }),
        'The options, the recommended one first.',
      ),
      'picked?': dynamicString(
        'The id of the option that was picked, or a path to it. Leave out while the choice is open.',
      ),
      action: action('The event sent back when an option is picked. Its context gains option, the id.'),
    },
  ),
  TicketList: part('A few tickets, one per row, with status, key, title and a short detail.', {
    label: dynamicString('What the tickets have in common: Blocking the launch.'),
    items: rows(
      {
        key: text("The ticket's id: LS-41."),
        title: text(),
        status: choice(['queued', 'in-progress', 'for-review', 'done', 'canceled', 'blocked', 'none']),
        'detail?': text('The owner, or what blocks it.'),
      },
      'The tickets, or a path to them.',
    ),
  }),
  Code: part('A block of code or a query, in the code face. Use LogView for output and Diff for a change.', {
    text: dynamicString('The code, with its line breaks.'),
  }),
  Table: part('Records with the same fields, for scanning and comparing.', {
    'caption?': dynamicString('What the table lists.'),
    'rowAction?': object(
      {
        label: dynamicString('A short action such as Open or Browse.'),
        action: action('The existing event to send for the chosen row.'),
        'confirm?': text('Confirmation sentence for an agent before a destructive action.'),
      },
      "A button beside each row. Relative bindings in its label and event context read fields from that row (array rows use 0, 1, and so on); absolute bindings read the surface data model. Send only the fields the action needs. The button's accessible name also includes the first cell.",
    ),
    columns: rows(
      {
        label: text(),
        'key?': text('Field name for record rows. Required when rows are objects.'),
        'numeric?': flag('Right-aligned figures.'),
        'format?': {
          const: 'datetime',
          description:
            'Display ISO timestamps in the reader’s locale and time zone, keeping the exact timestamp available. Does not change row data or action inputs.',
        },
      },
      'Column labels and alignment in row order, or a path to them. Bind columns and rows to the same result when fields can change.',
    ),
    rows: orBinding(
      list({
        oneOf: [
          list(text()),
          { type: 'object', additionalProperties: { type: ['string', 'number', 'boolean', 'null'] } },
        ],
      }),
      'Rows as arrays of cell text in column order, or objects whose fields match each column key, or a path to either. Record rows require a key on each column.',
    ),
  }),
}
