type Key = {
  /** The physical key, as a page's key events name it. */
  readonly code: string
  /** What the key is called in a shortcut such as `Alt+Space`. */
  readonly word: string
}

const same = (...codes: readonly string[]): Key[] => codes.map(code => ({ code, word: code }))
const named = (words: Readonly<Record<string, string>>): Key[] =>
  Object.entries(words).map(([code, word]) => ({ code, word }))
const numbers = (first: number, last: number) => Array.from({ length: last - first + 1 }, (_, index) => first + index)

/** Every key that a shortcut can name. */
export const shortcutKeys: readonly Key[] = [
  ...'ABCDEFGHIJKLMNOPQRSTUVWXYZ'.split('').map(letter => ({ code: `Key${letter}`, word: letter })),
  ...numbers(0, 9).map(digit => ({ code: `Digit${digit}`, word: String(digit) })),
  ...same(...numbers(1, 24).map(number => `F${number}`)),
  ...numbers(0, 9).map(digit => ({ code: `Numpad${digit}`, word: `num${digit}` })),
  ...same('Space', 'Tab', 'Enter', 'Backspace', 'Escape', 'Insert', 'Delete', 'Home', 'End', 'PageUp', 'PageDown'),
  ...named({
    CapsLock: 'Capslock',
    ArrowUp: 'Up',
    ArrowDown: 'Down',
    ArrowLeft: 'Left',
    ArrowRight: 'Right',
    Backquote: '`',
    Minus: '-',
    Equal: '=',
    BracketLeft: '[',
    BracketRight: ']',
    Backslash: '\\',
    Semicolon: ';',
    Quote: "'",
    Comma: ',',
    Period: '.',
    Slash: '/',
    NumpadAdd: 'numadd',
    NumpadSubtract: 'numsub',
    NumpadMultiply: 'nummult',
    NumpadDivide: 'numdiv',
    NumpadDecimal: 'numdec',
  }),
]
