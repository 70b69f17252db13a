import { createController } from '#kit/core/declaring/controller.ts'
import { bindParts } from '#kit/core/react/bind-parts.ts'
import type { ResizableApi } from './resizable-api.ts'
import { resizable } from './resizable.ts'

const parts = bindParts(resizable, { root: 'div', panel: 'div', handle: 'div' })

export const ResizableRoot = parts.Root
export const ResizablePanel = parts.Panel
export const ResizableHandle = parts.Handle

/** Stands for a group outside of it: pass it as `controller`. */
export const createResizableController = () => createController<ResizableApi>()
