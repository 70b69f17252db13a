import * as stylex from '@stylexjs/stylex'
import { isRecord } from '#core/json-schema.ts'
import { Button } from '#design/button/button.tsx'
import { MwButtonSpinner } from '#design/button/button-spinner.tsx'
import { Callout, MwCalloutDescription, MwCalloutTitle } from '#design/notices/callout.tsx'
import { oneOf, resolveBindings } from '../bindings.ts'
import { guardInvalidNumbers } from '../invalid-number-guard.ts'
import type { PartRenderer, SurfaceContext } from '../surface-context.ts'
import { eventOf } from './action-event.ts'
import { ChoicePart } from './choice-part.tsx'

const VARIANTS = ['primary', 'secondary', 'ghost', 'destructive'] as const

export const actionParts = ({
  edit,
  onAction,
  pathOf,
  privateActions = {},
  renderGraph,
  resolve,
  rows,
  send,
  string,
}: SurfaceContext) =>
  ({
    Button: (component, base, size) => {
      const { label, enabled, variant, confirm, action } = component
      const event = eventOf(action)
      const privateAction = event && Object.hasOwn(privateActions, event.name) ? privateActions[event.name] : undefined
      const isDisabled =
        !event ||
        !(privateAction ? privateAction.onAction : onAction) ||
        (Object.hasOwn(component, 'enabled') && resolve(enabled, base) !== true)
      return (
        <Button
          variant={oneOf(variant, VARIANTS, 'secondary')}
          size={size}
          className={button}
          disabled={isDisabled}
          data-agent-confirm={typeof confirm === 'string' ? confirm : undefined}
          onClick={({ currentTarget }) => {
            if (!event || guardInvalidNumbers(currentTarget, event.context, base)) return undefined
            const context = (data: unknown) => resolveBindings(event.context, base, data)
            return send({ component, name: event.name, context }, privateAction)
          }}
        >
          <MwButtonSpinner />
          {string(label, base)}
        </Button>
      )
    },
    Choice: (component, base) => {
      const event = eventOf(component.action)
      const pickedPath = pathOf(component.picked, base)
      return (
        <ChoicePart
          label={string(component.label, base)}
          options={rows(component.options, base)}
          picked={string(component.picked, base)}
          onPick={(option, button) => {
            if (event && guardInvalidNumbers(button, event.context, base)) return
            if (pickedPath !== undefined) edit(pickedPath, option)
            if (!event) return
            const context = (data: unknown) => {
              const own = resolveBindings(event.context, base, data)
              return { ...(isRecord(own) && own), option }
            }
            void send({ component, name: event.name, context })
          }}
        />
      )
    },
    Graph: (component, base) => {
      const label = string(component.label, base) ?? 'Resource graph'
      const sender = (action: unknown) => {
        const event = eventOf(action)
        return event && onAction
          ? (nodeId: string) => send({ component, name: event.name, context: () => ({ nodeId }) })
          : undefined
      }
      const [onSelect, onOpen] = [sender(component.onSelect), sender(component.onOpen)]
      if (renderGraph)
        return renderGraph({ component, label, ...(onSelect && { onSelect }), ...(onOpen && { onOpen }) })
      return (
        <Callout variant="information">
          <MwCalloutTitle>{label}</MwCalloutTitle>
          <MwCalloutDescription>This graph needs an authorized project host.</MwCalloutDescription>
        </Callout>
      )
    },
  }) satisfies Record<string, PartRenderer>

const styles = stylex.create({
  // A column would make it as wide as itself.
  button: { width: 'fit-content' },
})
const { className: button } = stylex.props(styles.button)
