import { model } from '#modules/model/contract.ts'
import type { ModelKeyStatus } from '#modules/model/data.ts'
import { EVERYWHERE_PLACE } from '#modules/project/place.ts'
import { catalogue, makerOf, modelFor, modelKeys, modelsFor, stepModels, stepsAt } from '../places/models.ts'
import { checkScope, type Right } from '../places/scopes.ts'
import { defineHandlers, type Caller } from '../server/handlers.ts'

/** How the providers' keys begin. */
const KEY = { anthropic: /^sk-ant-\S+$/, openai: /^sk-\S+$/, google: /^AIza\S+$/ }
const PROVIDERS = Object.keys(KEY) as ModelKeyStatus['provider'][]
const HINT = 4

export const modelModule = defineHandlers(model, {
  list({ placeId }, context) {
    check(context, placeId)
    return [...catalogue]
  },

  get({ placeId, id }, context) {
    check(context, placeId)
    const known = catalogue.find(each => each.id === id)
    if (!known) throw context.refuse('NOT_FOUND')
    return known
  },

  setStep(wanted, context) {
    const { store, userId: setBy, now: setAt, refuse, emit } = context
    if (wanted.placeId === EVERYWHERE_PLACE) throw refuse('ROOT_PLACE')
    check(context, wanted.placeId, 'write')
    const set = { ...wanted, setBy, setAt }
    stepModels(store).put(`${set.placeId} ${set.step}`, set)
    emit('stepSet', set)
    return set
  },

  clearStep({ placeId, step }, context) {
    check(context, placeId, 'write')
    const known = stepModels(context.store).get(`${placeId} ${step}`)
    if (!known) return null
    stepModels(context.store).remove(`${placeId} ${step}`)
    context.emit('stepCleared', known)
    return known
  },

  remove({ placeId }, context) {
    check(context, placeId, 'write')
    const gone = stepsAt(context.store, placeId)
    for (const { step } of gone) stepModels(context.store).remove(`${placeId} ${step}`)
    if (gone.length > 0) context.emit('removed', { placeId })
    return { removed: gone.length }
  },

  stepsAt({ placeId }, context) {
    check(context, placeId)
    return stepsAt(context.store, placeId)
  },

  forStep({ placeId, step }, context) {
    check(context, placeId)
    return modelFor(context.store, placeId, step)
  },

  forPlace({ placeId }, context) {
    check(context, placeId)
    return { rows: modelsFor(context.store, placeId) }
  },

  providerOf: ({ model: id }) => ({
    model: id,
    provider: makerOf(id),
    known: catalogue.some(known => known.id === id),
  }),

  status({ placeId, provider }, context) {
    check(context, placeId)
    const wanted = provider ? [provider] : PROVIDERS
    return wanted.flatMap(name => modelKeys(context.store).get(`${placeId} ${name}`) ?? [])[0] ?? null
  },

  set({ placeId, provider, key }, context) {
    const { store, now: setAt, refuse, emit } = context
    check(context, placeId, 'write')
    if (!KEY[provider].test(key)) throw refuse('INVALID_KEY')
    const status = { provider, hint: key.slice(-HINT), setAt }
    modelKeys(store).put(`${placeId} ${provider}`, status)
    emit('keySet', { ...status, placeId })
    return status
  },

  clear({ placeId, provider }, context) {
    const { store, emit } = context
    check(context, placeId, 'write')
    const keys = (provider ? [provider] : PROVIDERS).map(name => `${placeId} ${name}`)
    const cleared = keys.some(key => modelKeys(store).get(key))
    for (const key of keys) modelKeys(store).remove(key)
    if (cleared) emit('keyCleared', { placeId, provider })
    return { cleared }
  },
})

/** The models on offer everywhere are no secret. */
function check(context: Caller<never>, placeId: string, right: Right = 'read') {
  // People keep a key of their own at their own id.
  const isOpen = placeId === context.userId || (placeId === EVERYWHERE_PLACE && right === 'read')
  if (!isOpen) checkScope(context, placeId, right)
}
