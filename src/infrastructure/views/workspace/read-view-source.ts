import { errorText } from '#src/lib/error-text.ts'
import { checkedViewSchema, type ViewDefinition } from '../format/view-definition.ts'

type ViewSourceText = { readonly view: ViewDefinition } | { readonly problems: readonly string[] }

/** Reads a view out of the text that a person has edited, or says all that is wrong with it. */
export function readViewSource(text: string): ViewSourceText {
  try {
    const { data, error } = checkedViewSchema.safeParse(JSON.parse(text))
    if (data) return { view: data }
    return { problems: error?.issues.map(({ path, message }) => `${path.join('.') || 'View'}: ${message}`) ?? [] }
  } catch (error) {
    if (error instanceof SyntaxError) return { problems: ['Invalid JSON. Check commas, quotes and brackets.'] }
    return { problems: [errorText(error, 'This source could not be previewed.')] }
  }
}

/** A view as people edit it. */
export const viewSource = (view: ViewDefinition): string => JSON.stringify(view, null, 2)
