import type { A2uiAction } from '#src/agent/surfaces/surface-host.ts'
import { operationInputSchema } from '../../format/operation-input.ts'
import { isUncertain, operationOutcomeText } from '../form/operation-outcome.ts'
import { reviewValues } from '../form/review-values.ts'
import type { ReadingState } from '../reading.ts'
import { downloadReadingFile, exportReading } from '../readings/reading-export.ts'
import type { CatalogNode } from '../resource-catalog.ts'
import { actionFailureNotice, type Review } from './action-state.ts'
import { downloadImage } from './image-download.ts'
import type { OpenView, Pressed } from './open-view.ts'
import { runTurnAction } from './private-turn-action.ts'
import { readAs } from './read-as.ts'
import { resolveViewOperation } from './resolve-view-operation.ts'

/** Runs what the controls of an open view name. Nothing leaves the page before all that it relies on was checked. */
export function createViewActions(open: OpenView) {
  const { view, readings, form, state, host } = open
  const { change } = state

  const asBusy = async <Value>(work: () => Promise<Value>): Promise<Value> => {
    change({ busy: true, notice: undefined })
    try {
      return await work()
    } finally {
      change({ busy: false })
    }
  }

  const act = async ({ action: event }: A2uiAction, byAgent: boolean, secret?: unknown): Promise<void> => {
    if (host().draft || state.get().busy) {
      throw new Error('Save this view and wait for the current action before continuing.')
    }
    const action = view.actions.find(({ id }) => id === event.name)
    const source = view.sources.find(({ id }) => id === action?.sourceId)
    if (!action || !source) throw new Error('This action is not registered.')
    const input = readAs(operationInputSchema, event.context)
    const reading = readings.get()[source.id]
    const pressed = { action, source, componentId: event.sourceComponentId, input, byAgent, secret, reading }
    await asBusy(async () => {
      const isQuery = !action.action && !action.capability && !action.export && !action.download && !action.client
      try {
        await (isQuery ? query(pressed) : runAction(pressed))
      } catch (error) {
        change({ notice: { ...actionFailureNotice(error), ...(isQuery && { isRead: true }) } })
        throw error
      }
    })
  }

  const query = async ({ action, source, input, byAgent }: Pressed) => {
    const isRead =
      Object.keys(input).length > 0
        ? await readings.query(source.id, action.id, input, byAgent)
        : await readings.refresh(source.id, undefined, byAgent)
    if (!isRead) {
      throw new Error(readings.get()[source.id]?.error ?? 'Wait for this reading to finish, then try again.')
    }
  }

  const runAction = async (pressed: Pressed) => {
    const { action, source } = pressed
    const { gateway, revision } = host()
    const catalog = await gateway.onCatalog(source.nodeId)
    if (catalog.revision !== revision) throw new Error('This view changed. Reopen it before continuing.')
    const node = catalog.nodes.find(({ nodeId }) => nodeId === source.nodeId)
    if (action.client || action.download || action.export) {
      if (!node?.available) throw new Error('This resource is no longer available.')
      if (action.export) return downloadReading(pressed)
      return action.download ? downloadImage(open, pressed) : runTurnAction(open, pressed)
    }
    const review = await reviewOf(pressed, node)
    if (review.isWrite) change({ review: await previewOf(review, pressed) })
    else await execute(review, pressed.byAgent, false)
    return undefined
  }

  const downloadReading = ({ source, input, reading }: Pressed) => {
    if (Object.keys(input).length > 0) {
      throw new Error('Export uses the loaded reading and does not accept extra fields.')
    }
    if (!readings.isCurrent(source.id, reading)) {
      throw new Error('The reading changed. Check it before exporting again.')
    }
    downloadReadingFile(exportReading(source.label ?? view.title, reading))
    change({
      notice: {
        text: 'Download started · JSON snapshot of this reading. Other pages are not included.',
        isError: false,
      },
    })
  }

  const reviewOf = async ({ action, input, reading }: Pressed, node: CatalogNode | undefined): Promise<Review> => {
    const { gateway, readOnly } = host()
    const operation = await resolveViewOperation(node, action, gateway.commands)
    if (!operation) throw new Error('This operation is no longer available.')
    const isWrite = operation.effect === 'write'
    if (isWrite && readOnly) throw new Error('You can view this resource, but cannot change it.')
    if (action.resultSourceId !== undefined && !isSettled(reading, reading?.value?.binding)) {
      throw new Error('Load this resource before reviewing the action.')
    }
    const { ready, baseline } = form.get()
    if (view.formSource && !ready) throw new Error('Load this form’s current values before continuing.')
    return {
      action,
      resourceName: node?.name ?? 'Selected resource',
      title: operation.title,
      isWrite,
      ...(view.formSource && { baseline }),
      expectedBinding: (view.formSource ? baseline : reading?.value)?.binding,
      input,
      values: [],
    }
  }

  /** Asks what a change will be, so that a person reviews what is really sent. */
  const previewOf = async (review: Review, { componentId, byAgent }: Pressed): Promise<Review> => {
    const { gateway, revision } = host()
    const { action, expectedBinding, input, baseline } = review
    if (!gateway.onPreview || expectedBinding === undefined) {
      throw new Error('Refresh this resource and reopen its change preview.')
    }
    const preview = await gateway.onPreview(view.id, action.id, revision, input, byAgent, expectedBinding)
    checkSelection(review)
    return {
      ...review,
      preview,
      values: reviewValues(view, componentId, readAs(operationInputSchema, preview.submitted), baseline),
    }
  }

  const checkSelection = ({ baseline }: Review) => {
    const current = form.get()
    if (view.formSource && (!current.ready || current.baseline !== baseline)) {
      throw new Error('The form selection changed. Look up the item and review again.')
    }
  }

  const execute = async (review: Review, byAgent: boolean, isConfirmed: boolean): Promise<void> => {
    const resume = readings.pause()
    await asBusy(async () => {
      try {
        const notice = await send(review, byAgent, isConfirmed)
        change({ review: undefined, notice })
      } catch (error) {
        change({ review: undefined, notice: actionFailureNotice(error) })
        throw error
      } finally {
        resume()
      }
    })
  }

  const send = async (review: Review, byAgent: boolean, isConfirmed: boolean) => {
    const { gateway, revision } = host()
    const { action, isWrite, expectedBinding, input, preview } = review
    const { sourceId, resultSourceId } = action
    checkSelection(review)
    if (resultSourceId !== undefined) {
      if (!isSettled(readings.get()[sourceId], expectedBinding)) {
        throw new Error('Refresh this resource before running the reviewed action.')
      }
      readings.clearResult(resultSourceId)
    }
    const result = await gateway.onAction(
      view.id,
      action.id,
      revision,
      input,
      byAgent,
      isConfirmed,
      expectedBinding,
      preview?.proposal,
    )
    const isError = isUncertain(result)
    let isRefreshed = false
    if (!isError && resultSourceId !== undefined) {
      if (!readings.acceptResult(resultSourceId, result, expectedBinding, revision)) {
        throw new Error('The result scope changed. Reopen this workspace.')
      }
    } else if (!isError && isWrite) {
      isRefreshed = await readings.refreshAll(byAgent)
    } else if (!isError) {
      readings.accept(sourceId, result)
    }
    return { text: operationOutcomeText(result, view.formSource !== undefined, isRefreshed), isError }
  }

  return { act, execute }
}

/** A reading that holds, under the connection to the resource that was expected. */
const isSettled = (state: ReadingState | undefined, binding: string | undefined) =>
  binding !== undefined && state?.loading === false && !state.error && state.value?.binding === binding
