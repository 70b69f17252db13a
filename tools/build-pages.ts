import { buildOnce } from './build-once.ts'
import { fetchStagesEarly, pageStages } from './page-stages.ts'
import { writeRendererMeta } from './release-pages.ts'

/** The windows' pages. `main/index.html` is the main window's. */
const INPUT = ['src/main/index.html']

export async function buildPages(): Promise<void> {
  const isNew = await buildOnce('dist/renderer', INPUT, async draft => {
    const [{ default: react }, { styles }, { shippedFiles }] = await Promise.all([
      import('@vitejs/plugin-react'),
      import('./styles.ts'),
      import('./shipped-files.ts'),
    ])
    return {
      configFile: false,
      root: 'src',
      base: './',
      publicDir: false,
      logLevel: 'warn',
      plugins: [styles(), react(), shippedFiles(), fetchStagesEarly()],
      build: {
        outDir: draft,
        emptyOutDir: true,
        target: 'chrome140',
        cssTarget: 'chrome140',
        // Late screens have few files and no sheets of their own, so nothing is gained by asking for them beforehand.
        cssCodeSplit: false,
        modulePreload: {
          polyfill: false,
          resolveDependencies: (_, files, { hostType }) => (hostType === 'html' ? files : []),
        },
        chunkSizeWarningLimit: 2_000, // the pages lie on the person's disk
        rolldownOptions: {
          input: INPUT,
          // What a start loads late, a later stage may well bring along.
          checks: { bundlerTimings: false, ineffectiveDynamicImport: false },
          output: {
            codeSplitting: { groups: pageStages('src') },
          },
        },
      },
    }
  })
  if (isNew) writeRendererMeta()
}
