/**
 * Marks of a sentence that end an address. In Chinese and Japanese no blank follows them: `见 https://a.example/x。另见…`.
 * Arabic and Indic ones may stand inside of an address, too.
 */
const END = String.raw`[。，、；：！？（）「」『』【】《》”]|[،؛؟۔।](?=\s|$)`

/** Matches what follows the beginning of an address. */
export const REST_OF_ADDRESS = String.raw`(?:(?!${END})\S)+`
