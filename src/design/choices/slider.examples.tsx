import type { ComponentProps } from 'react'
import { MwSliderControl, MwSliderIndicator, MwSliderThumb, MwSliderTrack, Slider } from './slider.tsx'

const slider = (props: ComponentProps<typeof Slider>, ...thumbs: readonly string[]) => (
  <Slider {...props}>
    <MwSliderControl>
      <MwSliderTrack>
        <MwSliderIndicator />
        {thumbs.map((name, index) => (
          <MwSliderThumb key={name} index={index} aria-label={name} />
        ))}
      </MwSliderTrack>
    </MwSliderControl>
  </Slider>
)

export const examples = {
  'one value': slider({ defaultValue: 40 }, 'Volume'),
  'a range': slider({ defaultValue: [20, 60] }, 'From', 'To'),
  'a thumb that stays inside': slider({ defaultValue: 100, thumbAlignment: 'edge' }, 'Volume'),
  vertical: slider({ defaultValue: 40, orientation: 'vertical' }, 'Volume'),
  disabled: slider({ defaultValue: 40, disabled: true }, 'Volume'),
}
