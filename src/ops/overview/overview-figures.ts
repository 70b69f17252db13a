import type { OpsTelemetry } from '#modules/ops/telemetry.ts'
import { changePercent } from '../growth/period-change.ts'
import { grouped } from '../parts/ops-numbers.ts'

type Growth = Pick<
  OpsTelemetry['growth'],
  'windowDays' | 'totalAccounts' | 'newAccounts' | 'activeSenders' | 'series' | 'marketing'
>

/** What the growth tile says: visits where they are measured, else new accounts. */
export function growthFigures(growth: Growth) {
  const { windowDays, totalAccounts, newAccounts, activeSenders, series } = growth
  const marketing = growth.marketing?.configured ? growth.marketing : undefined
  const shown = marketing && marketing.series.length >= 2 ? marketing.series : series
  const trend = shown.map(({ current }) => current)
  if (!marketing) {
    return {
      title: 'New accounts',
      caption: `· ${windowDays}d D1`,
      value: grouped(newAccounts),
      trend,
      footer: `${grouped(totalAccounts)} total · ${activeSenders} active`,
    }
  }
  const { visitors, priorVisitors, pageviews } = marketing
  return {
    title: 'Site visitors',
    caption: `· ${windowDays}d PostHog`,
    value: grouped(visitors),
    trend,
    footer: `${changeText(visitors, priorVisitors)}${grouped(pageviews)} pageviews · ${newAccounts} signups`,
  }
}

function changeText(visitors: number, prior: number): string {
  if (prior <= 0) return ''
  const change = changePercent(visitors, prior)
  return `${change >= 0 ? '+' : ''}${change}% · `
}
