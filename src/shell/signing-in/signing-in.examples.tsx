import { AddEmailBanner, GuestBanner, OwnershipOfferBanner } from './account-banners.tsx'
import { AddEmailDialog } from './add-email-dialog.tsx'
import { CreateAccountDialog } from './claim-account-dialog.tsx'
import { VerifyEmailView } from './verify-email-dialog.tsx'
import { WelcomeForm } from './welcome-form.tsx'

const nothing = () => {}

const typing = { busy: false, error: '', onSubmit: nothing, onClose: nothing }
const account = {
  email: 'mara@tidepool.example',
  name: 'Márá L.',
  username: 'maral.',
  password: '',
  onEmailChange: nothing,
  onNameChange: nothing,
  onPasswordChange: nothing,
}
const welcome = {
  ...account,
  ...typing,
  onCreateChange: nothing,
  onSendCode: async () => true,
  onReset: nothing,
  onProvider: nothing,
}
const invite = { id: 's1', name: 'Shore Watchers', inviter: 'Ben', members: 12 }

export const examples = {
  'signing in': <WelcomeForm {...welcome} />,
  'making an account': <WelcomeForm {...welcome} create error="That username is taken. Pick another." />,
  'on the way to a server': <WelcomeForm {...welcome} invite={invite} busy />,
  banners: (
    <>
      <GuestBanner show onCreate={nothing} onSignIn={nothing} />
      <AddEmailBanner show onAdd={nothing} />
      <OwnershipOfferBanner offer={{ from: 'Ben', serverName: 'Shore Watchers' }} onAnswer={nothing} />
    </>
  ),
}

export const coveringExamples = {
  'a guest makes an account': <CreateAccountDialog {...account} {...typing} reason="To make a bot" />,
  'an address is added': <AddEmailDialog {...account} {...typing} error="That email already has an account." />,
  'an address is verified': (
    <VerifyEmailView {...typing} email="mara@tidepool.example" code="" sent onCodeChange={nothing} onSend={nothing} />
  ),
}
