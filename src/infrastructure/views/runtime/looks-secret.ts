import { boundPath } from '../format/component-bindings.ts'
import type { ViewComponent } from '../format/view-components.ts'

/** Names of what nobody else should see. */
export const sensitiveWordPattern = /password|secret|token|private.?key|api.?key|authorization|cookie/i

/** Whether a field takes a secret, by what its author says of it or calls it. */
export const looksSecret = ({ id, secret, label, value }: ViewComponent): boolean =>
  secret === true ||
  [id, label, boundPath(value)].some(name => typeof name === 'string' && sensitiveWordPattern.test(name))
