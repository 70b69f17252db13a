/** Why the backend refused to sign somebody in. Any other failure is a plain error. */
export class WrongLogin extends Error {}
export class ShortPassword extends Error {}
export class BadEmail extends Error {}
export class EmailTaken extends Error {}
export class NameTaken extends Error {}
export class BadCode extends Error {}
export class TooMany extends Error {}
/** The browser came back without a person. */
export class SignInFailed extends Error {}
