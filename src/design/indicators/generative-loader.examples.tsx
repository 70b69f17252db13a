import { MwRow } from '../layout/stacks.tsx'
import { GenerativeLoader } from './generative-loader.tsx'
import { MwGenerativeLoaderImage } from './generative-loader-image.tsx'

const SIZES = ['small', 'medium', 'large', 'inline'] as const

export const examples = {
  matrix: (
    <MwRow>
      {SIZES.map(size => (
        <GenerativeLoader key={size} size={size} />
      ))}
      <GenerativeLoader size="large" label="Thinking" speed={2} />
      <GenerativeLoader size="large" paused />
    </MwRow>
  ),
  'pixel-drift': (
    <MwRow>
      {SIZES.map(size => (
        <GenerativeLoader key={size} variant="pixel-drift" size={size} />
      ))}
    </MwRow>
  ),
  images: (
    <MwRow>
      <MwGenerativeLoaderImage size="small" />
      <MwGenerativeLoaderImage />
      <MwGenerativeLoaderImage size="large" />
      <MwGenerativeLoaderImage size="large" variant="tiles" shape="square" />
    </MwRow>
  ),
  'an image that fills its place': (
    <div style={{ width: 240, height: 160 }}>
      <MwGenerativeLoaderImage size="fill" />
    </div>
  ),
}
