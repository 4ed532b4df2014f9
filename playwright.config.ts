import { defineConfig, devices } from '@playwright/test'
import { trovaChromium, trovaFirefox } from './scripts/chromium.mjs'

// The stand-in back end keeps the time of the facility, as the browser does.
process.env.TZ = 'Europe/Rome'
// Runs may go on side by side: each has a folder of its own, whose name the workers inherit.
const cartella = (process.env.CARTELLA_E2E ??= `test-results/${process.pid}`)

const ci = Boolean(process.env.CI)
const firefox = trovaFirefox()

export default defineConfig({
  testDir: 'e2e',
  testMatch: '**/*.test.ts',
  outputDir: cartella,
  globalSetup: './scripts/preparaE2e.mjs',
  fullyParallel: true,
  workers: ci ? '100%' : '50%',
  forbidOnly: ci,
  // Where everything fails, the first few tell why.
  maxFailures: ci ? 20 : 0,
  // A busy machine is no fault of the client.
  timeout: 90_000,
  expect: { timeout: 25_000 },
  use: {
    actionTimeout: 25_000,
    hasTouch: true,
    isMobile: true,
    launchOptions: { executablePath: trovaChromium() },
    locale: 'it-IT',
    screenshot: 'only-on-failure',
    timezoneId: 'Europe/Rome',
  },
  // The client runs as a phone's application when the user agent names one, and as a page in a browser otherwise.
  projects: [
    { name: 'telefono', use: { viewport: { width: 390, height: 844 }, userAgent: devices['Pixel 7'].userAgent } },
    { name: 'tablet', use: { viewport: { width: 1180, height: 820 }, userAgent: devices['Desktop Chrome'].userAgent } },
    // One story, for what only another browser does otherwise. Playwright after 1.64 asks a Firefox for more than Debian's can.
    ...(firefox
      ? [
          {
            name: 'firefox',
            grep: /@firefox/,
            use: {
              ...{ browserName: 'firefox' as const, channel: 'moz-firefox', launchOptions: { executablePath: firefox } },
              ...{ viewport: { width: 1180, height: 820 }, hasTouch: false, isMobile: false },
            },
          },
        ]
      : []),
  ],
})
