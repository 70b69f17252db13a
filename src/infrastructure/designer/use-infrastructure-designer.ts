import { useRef, useState } from 'react'
import { tell } from '#kit/collections/announcer.ts'
import { isAgentSource } from '#kit/core/state/change-source.ts'
import { failureMessage } from '#src/backend/failure-message.ts'
import { createLatest } from '#src/lib/latest.ts'
import { defaultProjectLocation, type ProjectLocation } from '#src/navigation/project-location.ts'
import type { CanvasHandle } from '../canvas/infrastructure-canvas.tsx'
import { addConnectedResource, insertTemplate, isInReach } from '../design/add-to-design.ts'
import { appTemplates } from '../design/app-templates.ts'
import { connectionLabel } from '../design/connection-label.ts'
import { describeDesignChanges } from '../design/design-changes.ts'
import { type DesignGraph, MAX_CONNECTIONS, MAX_RESOURCES } from '../design/design-graph.ts'
import { designNews } from '../design/design-news.ts'
import type { DesignAction } from '../design/design-reducer.ts'
import { designIssues } from '../design/design-issues.ts'
import { BOX_HEIGHT, BOX_WIDTH } from '../design/resource-box.ts'
import { resourceTitles } from '../design/resource-titles.ts'
import { type ResourceNodeType, resourceTypeIcon, resourceTypeInfo, resourceTypes } from '../design/resource-types.ts'
import type { ResourceDataView } from '../views/workspace/views-workspace-props.ts'
import type { DesignerInputs } from './designer-inputs.ts'
import { newResource } from './new-resource.ts'
import { detailsOf, focusGraphNode, resourceLocation } from './resource-location.ts'
import { asAgent, useDashboards } from './use-dashboards.ts'

export type DesignerModal = 'catalog' | 'templates' | 'quick-add' | 'review' | 'discard'
type Point = { readonly x: number; readonly y: number }

export type DesignerController = ReturnType<typeof useInfrastructureDesigner>

/** Where the person is in the designer, and all that can be done from there. */
export function useInfrastructureDesigner(controller: DesignerInputs) {
  const { state, readOnly = false, surfaces, onSave, onSaveGraph, onDiscover, onLocationChange } = controller
  const { graph } = state
  const dispatch = (action: DesignAction) => {
    tell(designNews(state, action))
    controller.dispatch(action)
  }
  const canvas = useRef<CanvasHandle>(null)
  const graphButton = useRef<HTMLButtonElement>(null)
  /** Tells work that ends late whether the person has moved on. */
  const [beginStay] = useState(createLatest)
  const [location, setLocation] = useState(controller.initialLocation ?? defaultProjectLocation)
  const [modal, setModal] = useState<DesignerModal>()
  const [list, setList] = useState(false)
  const [selectedEdge, setSelectedEdge] = useState<string | null>(null)
  const [isEdgeOpen, setEdgeOpen] = useState(false)
  const [addPosition, setAddPosition] = useState<Point>()
  const [connectFromId, setConnectFromId] = useState<string>()
  /** Above 0 the details open in their form, with each higher number anew. */
  const [detailsEdit, setDetailsEdit] = useState(0)
  const [notice, setNotice] = useState('')
  const [dirtyFile, setDirty] = useState({ dirty: false, persisted: false })
  const [leavingFile, setLeavingFile] = useState<{ readonly go: () => void }>()
  const { preparationOf, prepareDefault, generateDashboard } = useDashboards(controller)

  const nodeOf = (id: string | null | undefined) => graph.nodes.find(node => node.id === id)
  const node = nodeOf(location.selected)
  const fieldIssues = designIssues(graph)
  const hasView = surfaces?.value.views.some(({ nodeId }) => nodeId === location.selected)

  function navigate(next: ProjectLocation) {
    beginStay()
    setLocation(next)
    if (next.view !== 'details' || next.selected !== location.selected) setDetailsEdit(0)
    onLocationChange?.(next)
  }

  function selectEdge(id: string | null, open = true) {
    setSelectedEdge(id)
    setEdgeOpen(id !== null && open)
  }

  /** Asks first when a file of the open resource would be left with changes. */
  const leaveFile = (go: () => void) => (dirtyFile.dirty ? setLeavingFile({ go }) : go())

  const selectResource = (id: string | null, returnTo?: string) => leaveFile(() => showResource(id, returnTo))

  function showResource(id: string | null, returnTo: string | undefined) {
    selectEdge(null)
    const resource = nodeOf(id)
    const next = resourceLocation(id, resource, controller, returnTo)
    navigate(next)
    const isUnprepared = next.view !== 'surface' && resource?.runtime && surfaces && !readOnly
    if (isUnprepared && !preparationOf(resource.id)) {
      void prepareDefault(resource.id, isAgentSource())
    }
  }

  /** Also where selecting the resource leads to its view. */
  const editDetails = (id: string) =>
    leaveFile(() => {
      selectEdge(null)
      navigate(detailsOf(id))
      setDetailsEdit(readOnly ? 0 : detailsEdit + 1)
    })

  function connectToNew(id: string, position?: Point) {
    if (readOnly) return
    setConnectFromId(id)
    setAddPosition(position)
    setNotice('')
    setModal('quick-add')
  }

  function openCatalog(position?: Point) {
    const canFollow = node && resourceTypes.some(({ type }) => connectionLabel(node.type, type))
    if (position && canFollow) return connectToNew(node.id, position)
    setConnectFromId(undefined)
    setAddPosition(position)
    setModal('catalog')
  }

  function openTemplates() {
    setConnectFromId(undefined)
    setAddPosition(undefined)
    setModal('templates')
  }

  function closeModal() {
    setModal(undefined)
    setConnectFromId(undefined)
  }

  function addPattern(templateId: string) {
    const template = appTemplates.find(({ id }) => id === templateId)
    if (!template || readOnly) return
    const isFull =
      graph.nodes.length + template.nodes.length > MAX_RESOURCES ||
      graph.edges.length + template.edges.length > MAX_CONNECTIONS
    if (isFull) return setNotice('This design is full. Remove a resource before adding this template.')
    const next = insertTemplate(graph, templateId)
    if (!next.nodes.every(isInReach)) {
      return setNotice('Move your resources closer together before adding this template.')
    }
    dispatch({ type: 'replace', graph: next })
    closeModal()
    selectResource(null)
    setNotice('')
    canvas.current?.fit()
  }

  function addResource(type: ResourceNodeType, kind?: string, name?: string) {
    if (readOnly) return
    if (graph.nodes.length >= MAX_RESOURCES) {
      return setNotice('This design is full. Remove a resource before adding another.')
    }
    const scope = controller.cloudflare?.scope
    const resource = newResource(graph, { type, kind, name, at: addPosition, selected: location.selected, scope })
    if (connectFromId === undefined) {
      dispatch({ type: 'add', resource })
    } else {
      const next = addConnectedResource(graph, connectFromId, resource, `connection-${crypto.randomUUID()}`)
      if (!next) return setNotice('This connection could not be added. Close this menu and try again.')
      dispatch({ type: 'replace', graph: next })
    }
    leaveFile(() => {
      selectEdge(null)
      navigate(detailsOf(resource.id))
    })
    closeModal()
    setNotice('')
    canvas.current?.center(resource.x + BOX_WIDTH / 2, resource.y + BOX_HEIGHT / 2)
    if (resource.runtime && connectFromId === undefined) {
      void openWhenSaved({ ...graph, nodes: [...graph.nodes, resource] }, resource.id)
    }
  }

  /** A resource of the provider is connected by being saved. */
  async function openWhenSaved(next: DesignGraph, selected: string) {
    if (!onSaveGraph) return
    const isStillHere = beginStay()
    setNotice('Preparing the resource workspace…')
    try {
      await onSaveGraph(next, isAgentSource())
      if (!isStillHere()) return
      setNotice('')
      navigate({ selected, view: 'surface', surface: '@node', page: 'data' })
    } catch (error) {
      if (!isStillHere()) return
      setNotice(failureMessage(error, 'Couldn’t connect this resource. Your proposed resource is kept.'))
    }
  }

  return {
    state,
    dispatch,
    controller,
    graph,
    node,
    readOnly,
    location,
    selected: location.selected,
    resourceView: location.view,
    navigate,
    canvas,
    graphButton,
    modal,
    setModal,
    closeModal,
    list,
    setList,
    selectedEdge,
    selectEdge,
    /** The connection whose inspector is open. */
    edge: isEdgeOpen ? graph.edges.find(({ id }) => id === selectedEdge) : undefined,
    addPosition,
    connectFromId,
    setConnectFromId,
    connectFrom: nodeOf(connectFromId),
    selectResource,
    editDetails,
    detailsEdit,
    backToGraph: () =>
      leaveFile(() => {
        const { returnTo, surface: _, ...rest } = location
        navigate(returnTo === undefined ? { ...rest, view: 'graph' } : { ...rest, view: 'surface', surface: returnTo })
        const target = returnTo === undefined ? undefined : location.selected
        requestAnimationFrame(() => focusGraphNode(target ?? undefined, graphButton.current))
      }),
    selectConnection: (id: string | null, open = true) =>
      leaveFile(() => {
        selectEdge(id, open)
        navigate(defaultProjectLocation)
      }),
    dirtyFile,
    setDirtyFile: (dirty: boolean, persisted = false) => setDirty({ dirty, persisted }),
    leavingFile,
    setLeavingFile,
    leaveFile,
    openCatalog,
    openTemplates,
    connectToNew,
    addPattern,
    addResource,
    notice,
    setNotice,
    pending: describeDesignChanges(state),
    fieldIssues,
    preparation: node && !hasView ? preparationOf(node.id) : undefined,
    prepareDefault,
    generateDashboard,
    scanning: controller.discovery?.status === 'scanning',
    empty: graph.nodes.length === 0,
    cannotSave: readOnly || controller.saving === true || controller.conflict !== undefined || fieldIssues.length > 0,
    save: (byAgent: boolean) =>
      asAgent(byAgent, () => onSave?.(byAgent))?.then(saved => {
        tell('Design saved')
        return saved
      }),
    discover: (byAgent: boolean) => asAgent(byAgent, () => onDiscover?.(byAgent)),
  }
}

/** The resources that have live data. */
export function resourceDataView({ graph, selectResource }: DesignerController): ResourceDataView {
  const titles = resourceTitles(graph.nodes)
  return {
    choices: graph.nodes
      .filter(({ runtime }) => runtime)
      .map(({ id, name, type }) => {
        const { title = name, secondary } = titles.get(id) ?? {}
        const group = name || resourceTypeInfo(type).label
        return { id, name, secondary, title, icon: resourceTypeIcon[type], group }
      }),
    onOpen: id => selectResource(id),
  }
}

/** Opens a saved view, or the graph. */
export function openSavedView(designer: DesignerController, viewId: string | undefined) {
  const { location, navigate, leaveFile, controller } = designer
  const { surface: _, ...rest } = location
  leaveFile(() => {
    if (viewId === undefined) return navigate({ ...rest, view: 'graph' })
    const view = controller.surfaces?.value.views.find(({ id }) => id === viewId)
    navigate({ ...rest, view: 'surface', surface: viewId, selected: view?.nodeId ?? location.selected })
  })
}
