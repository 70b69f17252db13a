import { defineContract } from '#core/contract.ts'
import { z } from '#core/zod.ts'
import { Erased, id } from '../fields.ts'
import { offeredAs, offeredFreely, offeredOnApproval } from '../offered.ts'
import { Amounts } from '../wallet/data.ts'
import * as data from './data.ts'
import { keyCommands } from './key-commands.ts'

const { Effort, KeyProvider, Model, ModelKeyStatus, PlaceRows, Provider, StepModel, StepRow, Usage } = data

const ByPlace = z.object({ placeId: id })
const ByStep = z.object({ placeId: id, step: data.modelStep })

const reading = { ...offeredFreely, effect: 'read', errors: {}, capability: 'model.read' } as const
const writing = { effect: 'write', capability: 'model.write' } as const
const topic = 'places:{placeId}:models'

export const model = defineContract({
  name: 'model',
  description: 'The models a place may use, and what each step on a model used.',
  data: { Model, Amounts, Usage, Effort, StepModel, StepRow, PlaceRows, Provider, KeyProvider, ModelKeyStatus },
  requestIds: { keepHours: 24 },
  commands: {
    list: {
      ...reading,
      ...offeredAs('Looked at the models', 'Looking at the models'),
      description: 'List the models a place may use.',
      input: ByPlace,
      output: z.array(Model),
      example: { placeId: 'place-1' },
    },
    get: {
      ...reading,
      description: 'Show one model a place may use.',
      input: z.object({ placeId: id, id }),
      output: Model,
      errors: { NOT_FOUND: { status: 404, message: 'This place has no model with this id' } },
      example: { placeId: 'place-1', id: 'anthropic/claude-haiku-5.5' },
    },
    setStep: {
      ...offeredAs('Set a model for a step', 'Setting a model for a step'),
      ...writing,
      description: 'Set the model for a step at a place. The root place is refused.',
      consequence: null,
      input: ByStep.extend({ model: data.modelId, effort: Effort.optional() }),
      output: StepModel,
      errors: {
        ROOT_PLACE: {
          status: 400,
          message: 'A model for a step is set on a project or a thread, not on the root place',
        },
      },
      emits: ['stepSet'],
      example: { placeId: 'project-1', step: 'write', model: 'anthropic/claude-haiku-5.5' },
    },
    clearStep: {
      ...offeredAs('Cleared a model for a step', 'Clearing a model for a step'),
      ...writing,
      description:
        'Clear the model for a step at a place, so the wider place holds again. Quiet when nothing is set there.',
      consequence: null,
      input: ByStep,
      output: StepModel.nullable(),
      errors: {},
      emits: ['stepCleared'],
      example: { placeId: 'project-1', step: 'write' },
    },
    remove: {
      ...offeredOnApproval('Removed a place’s step models', 'Removing a place’s step models'),
      description:
        'Remove every step model a place holds. Answers how many rows went, never their models. A place with nothing set answers 0, so a repeat after a stop halfway finishes the job.',
      consequence: 'Removes the models that were chosen here',
      effect: 'destructive',
      input: ByPlace,
      output: Erased,
      errors: {},
      capability: 'model.write',
      emits: ['removed'],
      example: { placeId: 'thread-1' },
    },
    stepsAt: {
      ...reading,
      description: 'List what is set at this place only, without what holds from wider places.',
      input: ByPlace,
      output: z.array(StepModel),
      example: { placeId: 'project-1' },
    },
    forStep: {
      ...reading,
      description:
        'The model for a step at a place: the narrowest place that sets it, from the place up to its project, then the starting default.',
      input: ByStep,
      output: StepRow,
      example: { placeId: 'thread-1', step: 'write' },
    },
    forPlace: {
      ...reading,
      description: 'The model for each step at a place.',
      input: ByPlace,
      output: PlaceRows,
      example: { placeId: 'project-1' },
    },
    providerOf: {
      ...reading,
      description:
        'Who makes a model, from the catalog. An id that isn’t in the catalog gives the part before the slash.',
      input: z.object({ model: data.modelId }),
      output: Provider,
      capability: { reason: 'It reads data that ships with the code and names no place' },
      example: { model: 'openai/gpt-5.4-mini' },
    },
    ...keyCommands,
  },
  events: {
    stepSet: {
      description: 'A step’s model was set at a place. The payload is the setting.',
      topic,
      payload: StepModel,
    },
    stepCleared: {
      description: 'A step’s model was cleared at a place. The payload is the setting as it was.',
      topic,
      payload: StepModel,
    },
    removed: {
      description: 'A place’s step models were removed. It names the place and says nothing else.',
      topic,
      payload: z.object({ placeId: z.string() }),
    },
    keySet: {
      description: 'A place’s own model key was stored. Never includes the key material.',
      topic,
      payload: ModelKeyStatus.extend({ placeId: id }),
    },
    keyCleared: {
      description: 'A place’s own model key was cleared.',
      topic,
      payload: z.object({ placeId: id, provider: KeyProvider.optional() }),
    },
    used: {
      description: 'A step on a model finished. The payload says who asked, where, which model and what it used.',
      topic: 'places:{placeId}:usage',
      payload: Usage,
    },
  },
})
