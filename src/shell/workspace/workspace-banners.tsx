import { Reveal } from '#design/motion/reveal.tsx'
import { Banner, MwBannerText } from '#design/notices/banner.tsx'
import { useNetwork } from '#src/backend/backend.ts'
import { WorkspaceAccountBanners } from '../signing-in/workspace-account-banners.tsx'

/** What the person should know wherever they are. */
export const WorkspaceBanners = () => (
  <>
    <Reveal show={!useNetwork()} fade={false}>
      <Banner role="status">
        <MwBannerText>Reconnecting…</MwBannerText>
      </Banner>
    </Reveal>
    <WorkspaceAccountBanners />
  </>
)
