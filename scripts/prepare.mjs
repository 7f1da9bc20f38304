import { spawn } from 'node:child_process'
import { existsSync, readFileSync } from 'node:fs'
import { delimiter, join } from 'node:path'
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

/** On Windows npm is a script, which only a shell can start. Elsewhere a shell would take the signal that is meant for npm. */
export const npm = (...args) => process.platform === 'win32'
  ? run(`npm ${args.join(' ')}`, [], { shell: true })
  : run('npm', args)

const allows = (list, own) => !list || (!list.includes(`!${own}`) && list.some(item => item === own || item.startsWith('!')))

/** Alpine Linux has another C library than most others. Only packages for Linux ask for one. */
const ownLibc = process.platform === 'linux' && (process.report.getReport().header.glibcVersionRuntime ? 'glibc' : 'musl')

/** A folder that was copied from another kind of computer brings programs that don't run on this one. */
const runsHere = ({ os, cpu, libc }) => allows(os, process.platform) && allows(cpu, process.arch) && allows(libc, ownLibc)

function installed() {
  if (!existsSync(`${root}/node_modules/.package-lock.json`)) return false
  const present = read('node_modules/.package-lock.json').packages
  // What runs where is only asked of our own list: npm 10 leaves the C library out of the other.
  return Object.entries(read('package-lock.json').packages)
    .every(([path, wanted]) => !path || (present[path] ? present[path].version === wanted.version && runsHere(wanted) : wanted.optional))
}

function stop(why) {
  console.error(why)
  process.exit(1)
}

function checkComputer() {
  const [major, minor] = process.versions.node.split('.').map(Number)
  // The versions between lack what the back end needs to pack files.
  if (major < 20 || (major === 20 && minor < 19) || major === 21 || (major === 22 && minor < 2)) {
    stop(`Voxbell needs Node 20.19, 22.12 or newer; this is ${process.versions.node}.`)
  }
  const sign = root.match(/[#?]/)?.[0]
  if (sign) stop(`Voxbell can't be built in a folder with "${sign}" in its path: move it out of ${root}`)
}

/** Installs the libraries when they are missing, other than the lock file says, or made for another kind of computer. */
export async function installLibraries() {
  checkComputer()
  if (installed()) return
  console.log('Installing the libraries ...')
  if (await npm('ci', '--no-audit', '--no-fund', '--loglevel=error')) process.exit(1)
}

export const buildApp = () => run(process.execPath, ['node_modules/vite/bin/vite.js', 'build', '--logLevel', 'warn'])

const NAMES = ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable']

function onPath(name) {
  return (process.env.PATH ?? '').split(delimiter).map(folder => join(folder, name)).find(existsSync)
}

/** The place of a browser that starts. Some systems have a program of that name which only says how to install one. */
async function placeOf(options) {
  // Not there before the libraries are installed.
  const { chromium } = await import('@playwright/test')
  const server = await chromium.launchServer(options).catch(() => undefined)
  const place = server?.process().spawnfile
  await server?.close()
  return place
}

async function findInstalled() {
  const named = NAMES.map(onPath).filter(Boolean).map(executablePath => ({ executablePath }))
  // Chrome and Edge where their installers put them, and the browser that the test tool fetches.
  const usual = ['chrome', 'msedge', 'chromium'].map(channel => ({ channel }))
  for (const options of [...named, ...usual]) {
    const place = await placeOf(options)
    if (place) return place
  }
}

async function installFromDebian() {
  console.log('Installing Chromium and a Chinese font ...')
  const env = { ...process.env, DEBIAN_FRONTEND: 'noninteractive' }
  await run('apt-get', ['update', '-qq'], { env })
  await run('apt-get', ['install', '-y', '-qq', 'chromium', 'fonts-wqy-microhei'], { env })
}

async function fetchBrowser() {
  console.log('Fetching a browser for the journeys ...')
  // It fills a page with every attempt that fails; what counts is whether a browser starts afterwards.
  await run(process.execPath, ['node_modules/@playwright/test/cli.js', 'install', 'chromium'], { stdio: 'ignore' })
}

/** The browser for the journeys and the benchmark, if there is one or one can be had. */
export async function findBrowser() {
  const known = process.env.CHROMIUM_PATH || await findInstalled()
  if (known) return known
  if (process.getuid?.() === 0 && onPath('apt-get')) await installFromDebian()
  const found = await findInstalled()
  if (found) return found
  await fetchBrowser()
  return findInstalled()
}

export const NO_BROWSER = 'There is no browser: install Chrome or Chromium, or set CHROMIUM_PATH.'

/** All that opening the app in a browser takes. An older build would be tried otherwise. */
export async function prepareBrowsing() {
  await installLibraries()
  process.env.CHROMIUM_PATH = await findBrowser() ?? stop(NO_BROWSER)
  if (await buildApp()) process.exit(1)
}
