/** The milliseconds behind a role such as `motionTokens.durationHold`; 0 for one that is computed. */
export function readDurationVar(element: Element, role: string): number {
  const [, property = ''] = /var\((--[^,)]+)/.exec(role) ?? []
  const value = getComputedStyle(element).getPropertyValue(property).trim()
  const duration = parseFloat(value) * (value.endsWith('ms') ? 1 : 1000)
  return Number.isFinite(duration) ? duration : 0
}
