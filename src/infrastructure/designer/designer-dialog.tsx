import * as stylex from '@stylexjs/stylex'
import {
  DialogHeading,
  MwDialogBody,
  MwDialogDescription,
  MwDialogFooter,
  MwDialogHeader,
  MwDialogTitle,
} from '#design/overlays/dialog-parts.tsx'
import { Dialog } from '#design/overlays/dialog.tsx'
import { hairlines } from '#design/styles/hairlines.ts'
import { Caption, Text } from '#design/type/text.tsx'
import { Button } from '#design/button/button.tsx'
import { Badge } from '#design/indicators/badge.tsx'
import { spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { visuallyHidden } from '#design/type/text-styles.ts'
import { defaultProjectLocation } from '#src/navigation/project-location.ts'
import { irreversible } from '#src/agent/components/confirm-text.ts'
import { QuickAdd } from './quick-add.tsx'
import { TemplatePicker } from './template-picker.tsx'
import type { DesignerController } from './use-infrastructure-designer.ts'

type Props = { readonly designer: DesignerController }

/** The one dialog of the designer: for adding, or for what would be saved. */
export function DesignerDialog({ designer }: Props) {
  const { modal, closeModal } = designer
  const isCatalog = modal === 'catalog' || modal === 'templates'
  return (
    <Dialog
      open={modal !== undefined}
      onOpenChange={open => !open && closeModal()}
      size={isCatalog ? 'large' : 'medium'}
      initialFocus={isCatalog ? '[type="search"]' : undefined}
    >
      {isCatalog || modal === 'quick-add' ? (
        <AddDialogBody designer={designer} />
      ) : (
        <ChangeDialogBody designer={designer} />
      )}
    </Dialog>
  )
}

const Notice = ({ designer: { notice } }: Props) =>
  notice && (
    <Text as="p" role="status">
      {notice}
    </Text>
  )

function AddDialogBody({ designer }: Props) {
  const { modal, connectFrom, graph, addResource, addPattern, setModal } = designer
  if (modal !== 'quick-add') {
    return (
      <div {...stylex.props(styles.catalog)}>
        <MwDialogHeader {...stylex.props(hairlines.below, styles.catalogHeader)}>
          <MwDialogTitle>Add infrastructure</MwDialogTitle>
          <MwDialogDescription className={hidden}>Choose a template or a resource for your app.</MwDialogDescription>
        </MwDialogHeader>
        <TemplatePicker
          connectFrom={connectFrom}
          initialSection={modal === 'catalog' ? 'resources' : 'templates'}
          onAddResource={addResource}
          onAddPattern={addPattern}
        />
        {designer.notice && (
          <div {...stylex.props(styles.catalogNotice)}>
            <Notice designer={designer} />
          </div>
        )}
      </div>
    )
  }
  return (
    <>
      <DialogHeading title={`Connect from ${connectFrom?.name || 'this resource'}`}>
        Add a resource and connect it in one step.
      </DialogHeading>
      {connectFrom && (
        <QuickAdd
          graph={graph}
          sourceId={connectFrom.id}
          onAdd={type => addResource(type)}
          onBrowse={() => setModal('catalog')}
        />
      )}
      <Notice designer={designer} />
    </>
  )
}

function ChangeDialogBody({ designer }: Props) {
  return designer.modal === 'discard' ? <DiscardBody designer={designer} /> : <ReviewBody designer={designer} />
}

function ReviewBody({ designer }: Props) {
  const { pending, fieldIssues, cannotSave, controller, closeModal, save } = designer
  return (
    <>
      <DialogHeading title="Review changes">These changes will be saved to your design.</DialogHeading>
      <MwDialogBody>
        <ul {...stylex.props(styles.changes)}>
          {pending.map(({ id, name, action, detail }) => (
            <li key={`${action} ${id}`} {...stylex.props(styles.change)}>
              <Badge variant="secondary">{action}</Badge>
              <span {...stylex.props(styles.words)}>
                <Text variant="label">{name}</Text>
                <Caption>{detail}</Caption>
              </span>
            </li>
          ))}
        </ul>
        {fieldIssues.length > 0 && <Text as="p">Complete the missing fields to continue.</Text>}
        <Notice designer={designer} />
      </MwDialogBody>
      <MwDialogFooter>
        <Button variant="ghost" onClick={closeModal}>
          Keep editing
        </Button>
        {controller.onSave && (
          <Button
            disabled={cannotSave}
            onClick={async (_, { source }) => {
              try {
                await save(source === 'agent')
                closeModal()
              } catch {
                // The row for a failed save tells of it.
              }
            }}
          >
            Save changes
          </Button>
        )}
      </MwDialogFooter>
    </>
  )
}

function DiscardBody({ designer }: Props) {
  const { readOnly, dispatch, navigate, closeModal, setNotice } = designer
  return (
    <>
      <DialogHeading title="Discard your changes?">Your design will return to its last saved version.</DialogHeading>
      <Notice designer={designer} />
      <MwDialogFooter>
        <Button variant="ghost" onClick={closeModal}>
          Keep editing
        </Button>
        <Button
          variant="destructive"
          disabled={readOnly}
          data-agent-confirm={irreversible('Discard changes')}
          onClick={() => {
            dispatch({ type: 'discard' })
            navigate(defaultProjectLocation)
            closeModal()
            setNotice('')
          }}
        >
          Discard changes
        </Button>
      </MwDialogFooter>
    </>
  )
}

const styles = stylex.create({
  catalog: { display: 'flex', flexDirection: 'column', flexGrow: 1, minHeight: 0, minWidth: 0 },
  catalogHeader: {
    paddingBlock: spaceTokens.size4,
    paddingInline: spaceTokens.size6,
  },
  catalogNotice: { padding: spaceTokens.size4 },
  changes: {
    display: 'grid',
    gap: spaceTokens.size3,
    gridTemplateColumns: 'auto minmax(0, 1fr)',
    listStyle: 'none',
    margin: 0,
    padding: 0,
  },
  change: {
    alignItems: 'start',
    display: 'grid',
    gridColumn: '1 / -1',
    gridTemplateColumns: 'subgrid',
    justifyItems: 'start',
  },
  words: { display: 'grid', minWidth: 0 },
})

const { className: hidden } = stylex.props(visuallyHidden)
