import { Validator } from '@cfworker/json-schema'
import { type PartName, partsCatalog } from '#src/agent/surfaces/catalog/parts-catalog.ts'
import { viewCommonTypes } from './view-common-types.ts'

const MOST_FAILURES = 8

type Failure = {
  /** Where in the component. */
  readonly path: string
  readonly message: string
  readonly keyword: string
  readonly schemaPath: string
}

/** What of a component its catalog entry refuses: the first few. */
export function catalogFailures(component: { readonly id?: string; readonly component: PartName }): readonly Failure[] {
  // The catalog's entries don't have the id that every component has.
  const part = { ...component }
  delete part.id
  const { errors } = validatorOf(part.component).validate(part)
  return errors.slice(0, MOST_FAILURES).map(({ instanceLocation, error, keyword, keywordLocation }) => ({
    path: instanceLocation.slice(1) || '/',
    message: error,
    keyword,
    schemaPath: keywordLocation,
  }))
}

const validators = new Map<PartName, Validator>()

function validatorOf(part: PartName): Validator {
  const known = validators.get(part)
  if (known) return known
  // Copies, since the validator writes into the schemas that it is given.
  const validator = new Validator(structuredClone(partsCatalog[part]), '2020-12', false)
  validator.addSchema(structuredClone(viewCommonTypes))
  validators.set(part, validator)
  return validator
}
