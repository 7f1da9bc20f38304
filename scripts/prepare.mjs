import { spawn, spawnSync } from 'node:child_process'
import { existsSync, readFileSync } from 'node:fs'
import { fileURLToPath } from 'node:url'

export const root = fileURLToPath(new URL('..', import.meta.url))

const read = file => JSON.parse(readFileSync(`${root}/${file}`, 'utf8'))

/** Runs a program with its output shown; resolves with its exit code. */
export function run(command, args, options = {}) {
  return new Promise((resolve, reject) => {
    const child = spawn(command, args, { cwd: root, stdio: 'inherit', ...options })
    // Whoever ends this process means the program that it runs.
    const end = () => child.kill('SIGTERM')
    process.on('SIGTERM', end)
    child.on('error', reject)
    child.on('exit', (code, signal) => {
      process.off('SIGTERM', end)
      resolve(signal ? 1 : code)
    })
  })
}

function installed() {
  if (!existsSync(`${root}/node_modules/.package-lock.json`)) return false
  const present = read('node_modules/.package-lock.json').packages
  return Object.entries(read('package-lock.json').packages)
    .every(([path, wanted]) => !path || wanted.optional || present[path]?.version === wanted.version)
}

/** Installs the libraries when they are missing or other than the lock file says. */
export async function installLibraries() {
  const [major, minor] = process.versions.node.split('.').map(Number)
  if (major < 20 || (major === 20 && minor < 19)) {
    console.error(`Voxbell needs Node 20.19 or newer; this is ${process.versions.node}.`)
    process.exit(1)
  }
  if (installed()) return
  console.log('Installing the libraries ...')
  if (await run('npm', ['ci', '--no-audit', '--no-fund', '--loglevel=error'], { shell: process.platform === 'win32' })) process.exit(1)
}

const NAMES = ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable']
const onPath = name => spawnSync('which', [name], { encoding: 'utf8' }).stdout?.trim()

/** The browser for the journeys and the benchmark. */
export async function findBrowser() {
  const known = process.env.CHROMIUM_PATH || NAMES.map(onPath).find(Boolean)
  if (known) return known
  if (process.getuid?.() === 0 && onPath('apt-get')) {
    console.log('Installing Chromium and a Chinese font ...')
    const env = { ...process.env, DEBIAN_FRONTEND: 'noninteractive' }
    await run('apt-get', ['update', '-qq'], { env })
    await run('apt-get', ['install', '-y', '-qq', 'chromium', 'fonts-wqy-microhei'], { env })
    const found = onPath('chromium')
    if (found) return found
  }
  console.error('The tests need a browser: install Chromium and a Chinese font, or set CHROMIUM_PATH.')
  process.exit(1)
}
