import {
  action,
  choice,
  dynamicBoolean,
  dynamicNumber,
  dynamicString,
  flag,
  integer,
  list,
  number,
  object,
  part,
  text,
} from './part-schema.ts'

const label = dynamicString("The field's name.")

const nodeId = text(undefined, { minLength: 1, maxLength: 160 })
const nodeIds = list(nodeId, undefined, { maxItems: 200, uniqueItems: true })
const names = list(text(undefined, { minLength: 1, maxLength: 200 }), undefined, { maxItems: 200 })

export const fieldSchemas = {
  Input: part('A text field with a label, optionally multiline for file content or a query.', {
    label,
    'value?': dynamicString('Bind to a path so the typed text reaches the data model.'),
    'placeholder?': dynamicString('An example of what to type.'),
    'required?': flag(),
    'minLength?': integer({ minimum: 0 }),
    'maxLength?': integer({ minimum: 0 }),
    'sensitive?': flag('Hide the value from agent reads, including a structured text editor.'),
    'secret?': flag('Mask credentials with a password input. Takes precedence over multiline.'),
    'multiline?': flag('Use the shared Textarea to preserve line breaks in longer text.'),
  }),
  Select: part('Choose one value from a bounded list of named options.', {
    label,
    'value?': dynamicString('The selected option value, or a binding to it.'),
    options: list(object({ value: text(), label: text() }), undefined, { minItems: 1, maxItems: 100 }),
  }),
  Graph: part(
    "A view of the host's authorized resource graph. Select existing IDs; the host supplies nodes, edges, names and evidence. No generated graph data or URLs.",
    {
      label: text(undefined, { minLength: 1, maxLength: 100 }),
      'nodeIds?': nodeIds,
      'filter?': object({
        'search?': text(undefined, { maxLength: 200 }),
        'kinds?': names,
        'appIds?': names,
        'environmentIds?': names,
        'evidence?': list(choice(['configured', 'inferred', 'draft']), undefined, { maxItems: 3 }),
      }),
      'neighborhood?': object({
        nodeId,
        direction: choice(['incoming', 'outgoing', 'both']),
        hops: integer({ minimum: 0, maximum: 4 }),
      }),
      'groupBy?': choice(['none', 'kind', 'app', 'environment']),
      'highlightNodeIds?': nodeIds,
      'onSelect?': action(
        'Select an authorized resource while keeping this composition open. The host supplies nodeId in the event context.',
      ),
      'onOpen?': action(
        'Explicitly open an authorized resource workspace. The host supplies nodeId in the event context.',
      ),
    },
  ),
  NumberInput: part(
    'A numeric field with a label and inline validation. Keeps decimal edits without rounding or clamping.',
    {
      label,
      'value?': {
        description: 'Bind to a numeric or null value. Clearing the field writes null, not zero.',
        anyOf: [dynamicNumber(), { type: 'null' }],
      },
      'placeholder?': dynamicString('An example number.'),
      'description?': dynamicString('Explain the unit or allowed range.'),
      'min?': number('Lowest permitted value; values below this show an error.'),
      'max?': number('Highest permitted value; values above this show an error.'),
      'step?': number(
        'Allowed increment from min, or zero when min is omitted. Omit to allow decimals without a step constraint.',
        { exclusiveMinimum: 0 },
      ),
      'required?': flag('Show an error when the field is empty.'),
    },
  ),
  Checkbox: part('A yes or no choice with a label.', {
    label: dynamicString('What turning it on does.'),
    'checked?': dynamicBoolean('Bind to a path so the choice reaches the data model.'),
  }),
}
