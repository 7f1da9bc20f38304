/*
 * Runs the project's checks one after another and stops at the first that fails. The libraries
 * come first, as both the search for a browser and the checks need them. Unit tests and journeys
 * print their progress and also write JSON reports into a temporary folder, from which the totals
 * are added up at the end. The exit code is 0 only if every step passed and a browser was there
 * for the journeys.
 */
import { mkdtempSync, readFileSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { buildApp, findBrowser, installLibraries, NO_BROWSER, npm, root, run } from './prepare.mjs'

if (root.includes('%')) {
  console.error(`The app works in a folder with "%" in its path, but its tests don't: move it out of ${root}`)
  process.exit(1)
}
await installLibraries()
const browser = await findBrowser()
// Assigning undefined would store the word "undefined", as environment variables hold only text.
process.env.CHROMIUM_PATH = browser ?? ''

const reports = mkdtempSync(join(tmpdir(), 'voxbell-reports-'))
const unitReport = join(reports, 'unit.json')
const journeyReport = join(reports, 'journeys.json')
const node = (...args) => run(process.execPath, args, { env: { ...process.env, PLAYWRIGHT_JSON_OUTPUT_NAME: journeyReport } })

const steps = [
  ['lint', () => npm('run', '--silent', 'lint')],
  ['types', () => npm('run', '--silent', 'types')],
  ['unit tests', () => node('node_modules/vitest/vitest.mjs', 'run', '--reporter=default', '--reporter=json', `--outputFile.json=${unitReport}`)],
  ['build', buildApp],
  ...browser ? [['journeys', () => node('node_modules/@playwright/test/cli.js', 'test', '--reporter=list,json')]] : [],
]

let failedStep = ''
for (const [name, step] of steps) {
  const started = Date.now()
  console.log(`\n== ${name}`)
  const code = await step()
  console.log(`== ${name}: ${code ? 'failed' : 'passed'} in ${((Date.now() - started) / 1000).toFixed(1)} s`)
  if (code) {
    failedStep = name
    break
  }
}

function count() {
  const read = file => JSON.parse(readFileSync(file, 'utf8'))
  const total = { passed: 0, failed: 0 }
  try {
    const unit = read(unitReport)
    total.passed += unit.numPassedTests
    total.failed += unit.numFailedTests
    // The unit totals are already added here, so they still count when the journeys left no report
    // and reading it throws. Flaky journeys count as passed.
    const { expected, flaky, unexpected } = read(journeyReport).stats
    total.passed += expected + flaky
    total.failed += unexpected
  }
  catch {
    // A step before them failed; its own output says why.
  }
  return total
}

const { passed, failed } = count()
// Has to follow the count, which reads the reports from this folder.
rmSync(reports, { recursive: true, force: true })
if (failedStep) console.log(`\nStopped at: ${failedStep}`)
console.log(`\n${passed} passed, ${failed} failed`)
if (!browser) console.log(`The journeys were not tried. ${NO_BROWSER}`)
process.exit(failedStep || !browser ? 1 : 0)
