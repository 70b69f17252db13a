const LEVELS = 33

/**
 * Matches what would hold up a parser where its clock can't end it: a text that is nested too deeply, whose stack it
 * would overflow, and marks without an end behind an address.
 */
export const deepNestingPattern = new RegExp(
  String.raw`^(?:[ \t]*(?:>|(?:[-*+]|\d{1,9}[.)])[ \t])){${LEVELS}}|(?:[!"'*),.:;<?\]_~]|&\w{1,31};){500}`,
  'm',
)
