import { type ReactNode, useEffect, useState } from 'react'
import { Note } from '#design/type/text.tsx'
import { checkRenderingContract } from '../format/rendering-contract.ts'
import type { ViewDefinition } from '../format/view-definition.ts'
import { InfrastructureViewScreen } from '../runtime/screen/infrastructure-view-screen.tsx'
import type { ViewsGateway } from '../runtime/views-gateway.ts'
import { ReviewSavedViewNotice } from './review-saved-view-notice.tsx'

type SavedViewProps = {
  readonly view: ViewDefinition
  readonly isDraft: boolean
  readonly revision: number
  readonly gateway: ViewsGateway
  readonly readOnly: boolean
  readonly onOpenSource: () => void
}

/** A view with its data, if the application still draws it as it did when the view was saved. */
export function SavedViewHost({ view, isDraft, revision, gateway, readOnly, onOpenSource }: SavedViewProps) {
  const definition = JSON.stringify(view)
  const { contracts = {}, status = {} } = gateway.value
  const reason = isDraft ? undefined : status[view.id]?.reason
  const notice = { readOnly, onOpenSource }
  if (reason) return <ReviewSavedViewNotice {...notice} reason={reason} />
  const screen = (
    <InfrastructureViewScreen
      key={JSON.stringify([gateway.compositionScope, isDraft])}
      {...{ definition, revision, gateway, readOnly }}
      draft={isDraft}
    />
  )
  if (isDraft || !Object.hasOwn(contracts, view.id)) return screen
  return (
    <RenderingContractGate key={definition} {...notice} contract={contracts[view.id]} view={view}>
      {screen}
    </RenderingContractGate>
  )
}

type GateProps = Pick<SavedViewProps, 'view' | 'readOnly' | 'onOpenSource'> & {
  readonly contract: unknown
  readonly children: ReactNode
}

type Checked = { readonly reason: string | undefined }

function RenderingContractGate({ contract, view, readOnly, onOpenSource, children }: GateProps) {
  const [checked, setChecked] = useState<Checked>()
  const saved = JSON.stringify(contract)
  useEffect(() => {
    let isShown = true
    void checkRenderingContract(JSON.parse(saved), view)
      .catch(() => 'The app could not check this view’s rendering contract. Reopen it to try again.')
      .then(reason => isShown && setChecked({ reason }))
    return () => {
      isShown = false
    }
  }, [saved, view])
  if (!checked) {
    return <Note role="status">Checking saved view…</Note>
  }
  return checked.reason ? (
    <ReviewSavedViewNotice reason={checked.reason} readOnly={readOnly} onOpenSource={onOpenSource} />
  ) : (
    children
  )
}
