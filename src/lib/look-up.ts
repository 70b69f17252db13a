/** What a table holds for a word from elsewhere, and not what every object inherits, such as for "constructor". */
export const lookUp = <Value>(table: Readonly<Record<string, Value>>, word: string): Value | undefined =>
  Object.hasOwn(table, word) ? table[word] : undefined
