import { AppLoadingScreen } from './app-loading-screen.tsx'

export const examples = {
  'while nothing is known': (
    <div style={{ display: 'flex', height: 500 }}>
      <AppLoadingScreen />
    </div>
  ),
}
