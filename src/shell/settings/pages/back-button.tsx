import { QuietButton } from '#design/button/button.tsx'
import { MwIcon } from '#design/icons/icon.tsx'
import { MwRow } from '#design/layout/stacks.tsx'

type BackButtonProps = { readonly onClick: () => void; readonly children: string }

/** From the view of one member or bot to the list. It takes the focus, as what led here is gone. */
export const BackButton = ({ onClick, children }: BackButtonProps) => (
  <MwRow>
    <QuietButton autoFocus onClick={onClick}>
      <MwIcon name="back" />
      {children}
    </QuietButton>
  </MwRow>
)
