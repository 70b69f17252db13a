const LEVELS = 33

/** Matches a text that is nested too deeply for a parser, whose stack it would overflow. */
export const deepNestingPattern = new RegExp(String.raw`^(?:[ \t]*(?:>|(?:[-*+]|\d{1,9}[.)])[ \t])){${LEVELS}}`, 'm')
