import * as stylex from '@stylexjs/stylex'
import { Button, QuietButton, SmallButton } from '#design/button/button.tsx'
import { IconButton } from '#design/button/icon-button.tsx'
import { hairlines } from '#design/styles/hairlines.ts'
import { shortcutAriaKeys } from '#kit/behaviours/shortcut-keys.ts'
import { useShortcut } from '#kit/core/react/use-shortcut.ts'
import { isAgentSource } from '#kit/core/state/change-source.ts'
import { MenuTrigger } from '#kit/menus/menu/menu-parts.tsx'
import { MenuRoot } from '#kit/menus/menu/menu-root.tsx'
import { MwIcon } from '#design/icons/icon.tsx'
import { Spinner } from '#design/indicators/spinner.tsx'
import { MwMenuContent, MwMenuItem, MwMenuSeparator } from '#design/menus/menu.tsx'
import { spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { Meta, Text } from '#design/type/text.tsx'
import { arrangeDesign } from '../design/arrange-design.ts'
import { MAX_RESOURCES } from '../design/design-graph.ts'
import { resourceTypeInfo } from '../design/resource-types.ts'
import { CloudflareAccountPanel } from '../optional/cloudflare-account/cloudflare-account-panel.tsx'
import { TrashIcon } from '../views/workspace/trash-icon.tsx'
import type { DesignerController } from './use-infrastructure-designer.ts'

const UNDO_KEYS = 'mod+z'

type Props = { readonly designer: DesignerController }

export function DesignerToolbar({ designer }: Props) {
  const { location, node } = designer
  return (
    <div {...stylex.props(hairlines.below, styles.toolbar)}>
      {location.returnTo !== undefined && node ? (
        <ResourceBackBar designer={designer} />
      ) : (
        <Tools designer={designer} />
      )}
      <span {...stylex.props(styles.save)}>
        <DesignSaveControl designer={designer} />
      </span>
    </div>
  )
}

function ResourceBackBar({ designer: { node, backToGraph } }: Props) {
  return (
    <>
      <QuietButton onClick={backToGraph}>
        <MwIcon name="arrowLeft" size="small" /> Back to composition
      </QuietButton>
      <Text as="h2" variant="label">
        {node?.name || (node && resourceTypeInfo(node.type).label)}
      </Text>
    </>
  )
}

function Tools({ designer }: Props) {
  const { controller, state, dispatch, readOnly, graph, graphButton, canvas, openCatalog, setNotice } = designer
  const canUndo = !readOnly && state.history.length > 0
  const undo = () => {
    dispatch({ type: 'undo' })
    setNotice('')
  }
  // In a text field, the keys take back what was typed there. While another view shows, the designer stays mounted.
  const isOffered = () =>
    canUndo && designer.location.view !== 'surface' && graphButton.current?.checkVisibility() === true
  useShortcut(UNDO_KEYS, undo, { allowInInput: false, repeat: true, when: isOffered })
  return (
    <>
      <SmallButton
        ref={graphButton}
        disabled={readOnly || graph.nodes.length >= MAX_RESOURCES}
        onClick={() => openCatalog()}
      >
        <MwIcon name="plus" size="small" /> Add
      </SmallButton>
      {!readOnly && controller.cloudflare && (
        <CloudflareAccountPanel
          connection={{
            ...controller.cloudflare,
            onDiscovered: () => requestAnimationFrame(() => canvas.current?.fit()),
          }}
        />
      )}
      <IconButton
        icon="undo"
        iconSize="small"
        aria-label="Undo last change"
        title="Undo last change"
        aria-keyshortcuts={shortcutAriaKeys(UNDO_KEYS)}
        disabled={!canUndo}
        onClick={undo}
      />
      <OptionsMenu designer={designer} />
    </>
  )
}

function OptionsMenu({ designer }: Props) {
  const { controller, dispatch, readOnly, graph, canvas, list, setList, empty, pending, scanning } = designer
  const arrange = () => {
    dispatch({ type: 'replace', graph: arrangeDesign(graph) })
    requestAnimationFrame(() => canvas.current?.fit())
  }
  return (
    <MenuRoot>
      <MenuTrigger
        render={
          <IconButton icon="more" iconSize="small" aria-label="Infrastructure options" title="Infrastructure options" />
        }
      />
      <MwMenuContent align="start">
        <MwMenuItem onSelect={() => setList(!list)}>
          <MwIcon name={list ? 'share' : 'list'} /> {list ? 'Show graph' : 'Show resource list'}
        </MwMenuItem>
        {controller.onDiscover && (
          <MwMenuItem
            disabled={scanning || readOnly}
            onSelect={event => void designer.discover(!event.isTrusted && isAgentSource())}
          >
            <MwIcon name="rotate" /> Refresh resources
          </MwMenuItem>
        )}
        <MwMenuItem disabled={readOnly || empty} onSelect={arrange}>
          Arrange graph
        </MwMenuItem>
        <MwMenuItem disabled={pending.length === 0} onSelect={() => designer.setModal('review')}>
          Review changes
        </MwMenuItem>
        <MwMenuSeparator />
        <MwMenuItem disabled={pending.length === 0 || readOnly} onSelect={() => designer.setModal('discard')}>
          <TrashIcon /> Discard changes
        </MwMenuItem>
      </MwMenuContent>
    </MenuRoot>
  )
}

function DesignSaveControl({ designer: { controller, readOnly, pending, cannotSave, save } }: Props) {
  if (readOnly) return <Quiet>View only</Quiet>
  if (controller.saving) {
    return (
      <Meta role="status" className={saving}>
        <Spinner size="small" /> Saving design…
      </Meta>
    )
  }
  if (pending.length === 0) {
    return (
      <Meta className={saving}>
        <MwIcon name="check" size="small" /> Design saved
      </Meta>
    )
  }
  if (!controller.onSave) return <Quiet>Unsaved design</Quiet>
  return (
    <Button
      size="small"
      aria-label="Save design"
      aria-description="Saves the design only; running resources are unchanged."
      disabled={cannotSave}
      onClick={(_, { source }) => void save(source === 'agent')?.catch(isShown)}
    >
      Save
    </Button>
  )
}

/** The row for a failed save tells of it. */
const isShown = () => {}

const Quiet = ({ children }: { readonly children: string }) => <Meta>{children}</Meta>

const styles = stylex.create({
  toolbar: {
    alignItems: 'center',
    display: 'flex',
    flexShrink: 0,
    gap: spaceTokens.size2,
    paddingBlock: spaceTokens.size2,
    paddingInline: spaceTokens.size4,
  },
  save: { marginInlineStart: 'auto' },
  saving: { alignItems: 'center', display: 'inline-flex', gap: spaceTokens.size1 },
})

const { className: saving } = stylex.props(styles.saving)
