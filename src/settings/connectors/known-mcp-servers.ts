import type { DirectoryListing } from '#src/connectors/connector-source.ts'

const known = (id: string, title: string, description: string, url: string, website: string): DirectoryListing => ({
  id,
  title,
  description,
  url,
  website,
  reviewed: true,
})

/** The services that we have tried. */
export const knownMcpServers: readonly DirectoryListing[] = [
  known(
    'com.cloudflare/api',
    'Cloudflare infrastructure',
    'Read and manage Cloudflare infrastructure with your account’s selected permissions.',
    'https://mcp.cloudflare.com/mcp',
    'https://www.cloudflare.com',
  ),
  known(
    'app.linear/linear',
    'Linear',
    'Find and manage issues, projects and documents in your Linear workspace.',
    'https://mcp.linear.app/mcp',
    'https://linear.app',
  ),
  known(
    'com.notion/mcp',
    'Notion',
    'Search, read and update pages and databases in Notion.',
    'https://mcp.notion.com/mcp',
    'https://www.notion.com',
  ),
  known(
    'io.sentry/mcp',
    'Sentry',
    'Look into errors, issues and traces in your Sentry projects.',
    'https://mcp.sentry.dev/mcp',
    'https://sentry.io',
  ),
  known(
    'com.stripe/mcp',
    'Stripe',
    'Work with customers, payments and the Stripe docs.',
    'https://mcp.stripe.com',
    'https://stripe.com',
  ),
  known(
    'com.atlassian/atlassian-mcp-server',
    'Atlassian',
    'Jira issues and Confluence pages.',
    'https://mcp.atlassian.com/v1/mcp',
    'https://www.atlassian.com',
  ),
  known(
    'com.figma.mcp/mcp',
    'Figma',
    'Read designs, components and variables from Figma files.',
    'https://mcp.figma.com/mcp',
    'https://www.figma.com',
  ),
  known(
    'com.supabase/mcp',
    'Supabase',
    'Manage Supabase projects, databases and edge functions.',
    'https://mcp.supabase.com/mcp',
    'https://supabase.com',
  ),
  known(
    'tech.neon/mcp',
    'Neon',
    'Manage Neon Postgres projects, branches and queries.',
    'https://mcp.neon.tech/mcp',
    'https://neon.com',
  ),
  known(
    'com.posthog/mcp',
    'PostHog',
    'Product analytics, feature flags and experiments in PostHog.',
    'https://mcp.posthog.com/mcp',
    'https://posthog.com',
  ),
  known(
    'co.huggingface/hf-mcp-server',
    'Hugging Face',
    'Search models, datasets, papers and Spaces.',
    'https://huggingface.co/mcp',
    'https://huggingface.co',
  ),
  known(
    'com.vercel/vercel-mcp',
    'Vercel',
    'Projects, deployments and logs in your Vercel team.',
    'https://mcp.vercel.com',
    'https://vercel.com',
  ),
  known(
    'com.mobbin/mcp',
    'Mobbin',
    'Search screens and flows from real apps.',
    'https://api.mobbin.com/mcp',
    'https://mobbin.com',
  ),
  known(
    'com.cloudflare.mcp/bindings',
    'Cloudflare',
    'Read and manage Workers, KV, R2, D1 and other resources in your Cloudflare account.',
    'https://bindings.mcp.cloudflare.com/mcp',
    'https://www.cloudflare.com',
  ),
  known(
    'com.cloudflare.mcp/docs',
    'Cloudflare docs',
    'Search the Cloudflare developer documentation.',
    'https://docs.mcp.cloudflare.com/mcp',
    'https://developers.cloudflare.com',
  ),
]
