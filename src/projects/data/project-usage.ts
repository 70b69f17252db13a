export {
  type ProjectUsage as UsageSummary,
  summarizeProjectUsage as summarizeUsage,
} from '#modules/wallet/project-usage.ts'
