import * as stylex from '@stylexjs/stylex'
import { Button, OutlineButton, SmallButton } from '#design/button/button.tsx'
import { LinkButton } from '#design/button/link-button.tsx'
import { LabelledField } from '#design/fields/field.tsx'
import { FailureCallout } from '#design/notices/failure-callout.tsx'
import { DialogHeading, MwDialogBody, MwDialogFooter } from '#design/overlays/dialog-parts.tsx'
import { DialogRoot, DialogTrigger } from '#kit/overlays/dialog/dialog-parts.tsx'
import { OptionSelect } from '#design/choices/option-select.tsx'
import { MwRow } from '#design/layout/stacks.tsx'
import { MwDialogContent } from '#design/overlays/dialog.tsx'
import { spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { LoadingLine } from '#design/states/loading-line.tsx'
import { Meta, Text } from '#design/type/text.tsx'
import { webLink } from '#src/lib/outside-link.ts'
import type { CloudflareConnection } from './cloudflare-connection.ts'
import { ProjectResourceChoice } from './project-resource-choice.tsx'
import { type CloudflareAccountControls, useCloudflareAccount } from './use-cloudflare-account.ts'

type PanelProps = { readonly connection: CloudflareConnection; readonly triggerLabel?: string }

/** Connects a project to a provider's account, and chooses what in it belongs to the project. */
export function CloudflareAccountPanel({ connection, triggerLabel = 'Cloudflare account' }: PanelProps) {
  const account = useCloudflareAccount(connection)
  const { open, setOpen, busy, resources, warnings, selected, signIn, check, apply } = account
  return (
    <DialogRoot open={open} onOpenChange={setOpen}>
      <DialogTrigger render={<SmallButton />}>{triggerLabel}</DialogTrigger>
      <MwDialogContent>
        <DialogHeading title="Cloudflare account">
          Find resources in your account, then choose the infrastructure that belongs to this project. Discovery doesn’t
          add account-wide infrastructure to the graph or change Cloudflare resources. This connection uses the
          project’s environment.
        </DialogHeading>
        <MwDialogBody>
          <AccountMessages account={account} />
          <AccountChoice account={account} connection={connection} />
          {resources.length > 0 && <ProjectResourceChoice account={account} />}
          {connection.select && (
            <Button className={own} disabled={busy || !selected} onClick={() => void apply()}>
              Use selected resources
            </Button>
          )}
          {warnings.length > 0 && (
            <ul {...stylex.props(styles.warnings)}>
              {warnings.map(warning => (
                <Meta key={warning} as="li">
                  {warning}
                </Meta>
              ))}
            </ul>
          )}
        </MwDialogBody>
        <MwDialogFooter>
          <OutlineButton disabled={busy} onClick={() => void signIn()}>
            Sign in with Cloudflare
          </OutlineButton>
          <Button variant={resources.length > 0 ? 'secondary' : 'primary'} disabled={busy} onClick={() => void check()}>
            Check connection
          </Button>
        </MwDialogFooter>
      </MwDialogContent>
    </DialogRoot>
  )
}

type AccountProps = { readonly account: CloudflareAccountControls }

function AccountMessages({ account: { busy, message, error, url } }: AccountProps) {
  const address = webLink(url)
  return (
    <>
      {busy && <LoadingLine>Working with Cloudflare…</LoadingLine>}
      {message && (
        <Text as="p" role="status">
          {message}
        </Text>
      )}
      <FailureCallout>{error}</FailureCallout>
      {address && (
        <LinkButton className={own} render={<a href={address} target="_blank" rel="noopener noreferrer" />}>
          Open Cloudflare sign-in
        </LinkButton>
      )}
    </>
  )
}

/** Which account to look into, and the way to do so. */
function AccountChoice({ account, connection }: AccountProps & { readonly connection: CloudflareConnection }) {
  const { accounts, selected, busy, more, scanning, chooseAccount, loadMore, discover, stop } = account
  if (accounts.length === 0) return null
  return (
    <>
      <LabelledField label="Account to inspect" disabled={busy}>
        <OptionSelect
          placeholder="Choose an account"
          options={accounts.map(({ id, name }) => ({ value: id, label: name }))}
          value={selected || null}
          disabled={busy}
          onChoose={chooseAccount}
        />
      </LabelledField>
      <MwRow gap={2}>
        {more && (
          <SmallButton disabled={busy} onClick={() => void loadMore()}>
            Load more accounts
          </SmallButton>
        )}
        {connection.discover && (
          <Button variant="secondary" size="small" disabled={busy || !selected} onClick={() => void discover()}>
            Discover infrastructure
          </Button>
        )}
        {scanning && <SmallButton onClick={stop}>Stop discovery</SmallButton>}
      </MwRow>
    </>
  )
}

const styles = stylex.create({
  own: { justifySelf: 'start' },
  warnings: { display: 'grid', gap: spaceTokens.size1, margin: 0, paddingInlineStart: spaceTokens.size4 },
})
const { className: own } = stylex.props(styles.own)
