import posthog from 'posthog-js/dist/module.no-external'
import 'posthog-js/dist/posthog-recorder'

/** Counts usage without what people write. */
export function startPosthog(key: string, host: string) {
  return posthog.init(key, {
    api_host: host,
    disable_external_dependency_loading: true,
    persistence: 'localStorage',
    person_profiles: 'identified_only',
    capture_pageview: { path: true, hash: true },
    mask_all_text: true,
    mask_all_element_attributes: true,
    session_recording: { maskAllInputs: true, maskTextSelector: '*' },
  })
}
