import js from '@eslint/js'
import stylistic from '@stylistic/eslint-plugin'
import globals from 'globals'
import vue from 'eslint-plugin-vue'
import ts from 'typescript-eslint'

// From the ground up: a folder may import from the folders before it, never from a later one.
const floors = ['platform', 'core', 'components', 'shell', 'study', 'reading', 'home', 'literacy', 'records', 'programmes', 'homework', 'games', 'libraries', 'rewards']

// What the browser gives is wrapped once, in platform/, so that the rest runs anywhere and tests need no browser.
const browserOnly = ['localStorage', 'sessionStorage', 'indexedDB', 'fetch', 'XMLHttpRequest', 'WebSocket', 'Audio', 'AudioContext', 'navigator', 'history', 'location', 'alert', 'confirm', 'prompt']
const forPlatform = browserOnly.map(name => ({ name, message: 'Ask platform/ for it.' }))

const runsOnInPauses = ['setTimeout', 'setInterval'].map(name => ({ name, message: 'It would run on in a pause: use the game\'s clock.' }))

// Older iPhones lack these; `docs/architecture.md` says which browsers the app serves.
const tooYoung = [
  ['Literal[regex.pattern=/\\(\\?<[=!]/]', 'Safari reads no lookbehind before 16.4, nor the file that has one.'],
  ['MemberExpression[object.name="AbortSignal"]', 'Use `timeSignal`.'],
  ['MemberExpression[property.name="roundRect"]', 'Use `roundedRect`.'],
].map(([selector, message]) => ({ selector, message }))

const failures = [
  'AssignmentExpression[left.property.name="failure"]:not([right.value=""])',
  'CallExpression[callee.property.name="assign"] > ObjectExpression > Property[key.name="failure"]:not([value.value=""])',
].map(selector => ({ selector, message: 'Use `noteFailure`: it names a missing network, and knows where asking again is of no use.' }))

// Their styles hold on every page from the moment they are shown, so each name in them has to be theirs alone.
const forAllPages = [
  ...['DialogHost', 'PageFrame', 'PageStack', 'TabBar', 'TapShield', 'messaging/standIn/StandIn'].map(name => `src/platform/${name}.vue`),
  'src/components/PriceRoll.vue',
  'src/core/richText/RichText.vue',
]

const oneWay = floors.map((floor, index) => ({
  files: [`src/${floor}/**/*.{ts,vue}`],
  rules: {
    'no-restricted-imports': ['error', {
      patterns: floors.slice(index + 1).map(later => ({
        group: [`@/${later}/**`, `**/../${later}/**`],
        message: `${floor}/ stands below ${later}/ and must not know it.`,
      })),
    }],
  },
}))

export default ts.config(
  { ignores: ['dist/', '.data/', 'public/', 'test-results/', 'playwright-report/'] },
  js.configs.recommended,
  ...ts.configs.recommended,
  ...vue.configs['flat/essential'],
  stylistic.configs.customize(),
  {
    languageOptions: { globals: { ...globals.browser, ...globals.node } },
    rules: {
      'no-undef': 'off',
      'vue/multi-word-component-names': 'off',
      'vue/no-undef-components': 'error',
      // A wide tag has one attribute a line.
      'vue/max-attributes-per-line': ['error', { singleline: { max: 6 }, multiline: { max: 1 } }],
      'vue/first-attribute-linebreak': ['error', { singleline: 'ignore', multiline: 'below' }],
      'vue/html-closing-bracket-newline': 'error',
      'vue/html-indent': 'error',
      '@stylistic/list-style': 'off',
      '@stylistic/no-floating-decimal': 'off',
      '@stylistic/max-statements-per-line': 'off',
      '@stylistic/no-mixed-operators': 'off',
      '@stylistic/quote-props': 'off',
      '@stylistic/quotes': ['error', 'single', { avoidEscape: true, allowTemplateLiterals: 'always' }],
      '@stylistic/operator-linebreak': ['error', 'before', { overrides: { '=': 'after' } }],
      '@stylistic/arrow-parens': ['error', 'as-needed', { requireForBlockBody: true }],
      '@stylistic/multiline-ternary': 'off',
      '@stylistic/brace-style': ['error', 'stroustrup', { allowSingleLine: true }],
      '@typescript-eslint/no-unused-vars': ['error', { argsIgnorePattern: '^_', varsIgnorePattern: '^_' }],
    },
  },
  { files: ['**/*.vue'], languageOptions: { parserOptions: { parser: ts.parser } } },
  { files: ['src/**/*.vue'], ignores: forAllPages, rules: { 'vue/enforce-style-attribute': ['error', { allow: ['scoped'] }] } },
  ...oneWay,
  { files: ['src/**/*.{ts,vue}'], rules: { 'no-restricted-syntax': ['error', ...tooYoung, ...failures] } },
  {
    files: ['src/**/*.{ts,vue}'],
    ignores: ['src/platform/**', 'src/**/*.test.ts'],
    rules: {
      'no-restricted-globals': ['error', ...forPlatform],
      'no-restricted-properties': ['error', ...browserOnly.flatMap(property => ['window', 'globalThis'].map(object => ({ object, property, message: 'Ask platform/ for it.' })))],
    },
  },
  {
    files: ['src/games/**/*.{ts,vue}'],
    // What these wait for, such as a sound, a file or being drawn, knows of no pause.
    ignores: ['src/games/shared/**', 'src/games/arcade/{runtime,view}/**', 'src/games/arcade/defense/view/DefenseSurface.vue', 'src/**/*.test.ts'],
    rules: { 'no-restricted-globals': ['error', ...forPlatform, ...runsOnInPauses] },
  },
)
