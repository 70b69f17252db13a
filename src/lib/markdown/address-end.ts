/**
 * Marks of a sentence that end an address. In Chinese and Japanese no blank follows them: `见 https://a.example/x。另见…`.
 * Arabic and Indic ones may stand inside of an address, too.
 */
const END = String.raw`[。，、；：！？（）「」『』【】《》”]|[،؛؟۔।](?=\s|$)`

/** So does one that closes what stands around the address, where no blank follows it: `(https://a.example/x)를`. */
const CLOSING = String.raw`["')](?=[\u0e00-\u0eff\u2e80-\ud7ff])`

/** Matches what follows the beginning of an address. */
export const REST_OF_ADDRESS = String.raw`(?:\((?:(?!${END})[^\s()])*\)|(?!${END}|${CLOSING})\S)+`
