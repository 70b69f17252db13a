/** An atomic piece of a text, such as a mention: shown by its label, standing for a typed value. */
export type Token = {
  /** Unique within one value. */
  readonly id: string
  readonly type: string
  readonly value: string
  readonly label: string
  /** Left out once the token is settled. */
  readonly status?: 'pending' | 'unresolved'
  /** Kept with the token and compared by identity. */
  readonly data?: unknown
}
/** A token before it is part of a value. */
export type NewToken = Omit<Token, 'id'> & { readonly id?: string }

/** Text mixed with tokens. In offsets a token counts as 1, a text as its length. */
export type TokenInputValue = readonly (string | Token)[]
/** What can be put into a value. */
export type TokenContent = string | NewToken | readonly (string | NewToken)[]
