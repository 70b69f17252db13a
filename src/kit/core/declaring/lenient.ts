/** A function type that also takes a function written for a smaller state, api or event. */
export type Lenient<Args extends unknown[], Result> = { call(...args: Args): Result }['call']
