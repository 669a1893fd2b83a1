import vue from 'eslint-plugin-vue'
import ts from 'typescript-eslint'
import lateEvent from './lint/late-event.js'
import lateWay from './lint/late-way.js'
import oneSend from './lint/one-send.js'
import ownBox from './lint/own-box.js'
import ownTexts from './lint/own-texts.js'

/** What every page may use of the interface kit. Anything else is heavy, and would come with the first page. */
const light = [
  ...['IonApp', 'IonContent', 'IonIcon', 'IonSpinner', 'IonicVue'],
  ...['actionSheetController', 'alertController', 'modalController', 'toastController'],
]
const message =
  'Wrap this part of the kit in a component in app/global/ui/kit/, so that it loads with the screens that use it.'

/** The folders of `app/global/`: each stands on those before it. Types, and what loads later, may come from all of them. */
const folders = 'language device text request session visit dialog file navigation base ui'.split(' ')
/** Small files that all of them may use. */
const shared = 'request/values|dialog/modal|navigation/address'
const borders = folders.map((folder, i) => {
  const above = `^@/global/(?!(${shared})$)(${folders.slice(i + 1).join('|')})/`
  const message = `Nothing in ${folder}/ may need this: see \`folders\` in eslint.config.js.`
  const patterns = [
    { regex: '^@/module/', message },
    { regex: above, message, allowTypeImports: true },
  ]
  return {
    files: [`app/global/${folder}/**`],
    ignores: ['**/*.test.ts'],
    rules: { '@typescript-eslint/no-restricted-imports': ['error', { patterns }] },
  }
})

const effects = {
  name: 'vue',
  importNames: ['watchEffect'],
  message: 'It would run again after what it changes itself, such as a load. `watch` names what it follows.',
}

/** The build rewrites newer syntax for the oldest phones, but neither what browsers have by themselves nor patterns. */
const newer = [
  'MemberExpression[property.name=/^(to(Sorted|Reversed|Spliced)|checkVisibility|startViewTransition|show(Popover|Picker))$/]',
  'MemberExpression[object.name=/^(AbortSignal|Array)$/][property.name=/^(any|timeout|fromAsync)$/]',
  'Literal[regex.pattern=/\\(\\?<[=!]/]',
].map(selector => ({ selector, message: 'The oldest phones (see `target` in vite.config.ts) lack this.' }))

/** What a file remembers between two screens would be there for the next member on this phone, too. */
const memories = [
  '[kind=let]',
  '[declarations.0.init.callee.name=/^(Map|Set)$/][declarations.0.init.arguments.length=0]',
]
const lasting = memories.map(kind => ({
  selector: `Program:not(:has(Identifier[name=/^session(Begins|Ends)$/])) VariableDeclaration${kind}:not(:function *)`,
  message: 'Keep it in `$globalData`, which ends with the session.',
}))

/** A row of a menu that only sends its request would leave the member on the page of what is gone. */
const deletion = {
  selector: "ArrayExpression > ObjectExpression > Property[key.name='api'] > Literal[value=/delete/i]",
  message: 'Make the row with `this.deletion`: then its item leaves all lists, and its page closes.',
}

const ways = ['fetch', 'XMLHttpRequest'].map(name => ({ name, message: 'The way to the site is app/global/request/.' }))
const timer = {
  name: 'setInterval',
  message: 'It would go on behind the screen, and tell each failure: see `repeat` in app/global/visit/.',
}

/** Where a component is set up, outside of a function: a record that is read again would go on showing its old fields. */
const record = '[object.name=/^[a-z]/][computed=false]'
const readOnce = [
  `CallExpression > MemberExpression.callee${record}[property.name=/^(get(?!Id$|Type$|Url$|Reference$)|is|has|can)[A-Z]/]`,
  `MemberExpression${record}[property.name=/^[abs][A-Z]/]`,
].map(part => ({
  selector: `Program > VariableDeclaration ${part}:not(:function *)`,
  message: 'What a record says may change while it is shown: read it in the template, or in `computed`.',
}))

/** Between two tags, or in an attribute that is shown or read out. */
const places = ['VElement > VExpressionContainer', 'VAttribute[directive=true][key.argument.name!=/^(says|key)$/]']
const untranslated = places.map(place => ({
  selector: `${place} Literal[value=/^[A-Z][a-z]+( |$)/]:not(:matches(CallExpression, ObjectExpression, ArrayExpression) *):not(BinaryExpression > Literal)`,
  message: 'A template translates the texts that it names: t(…).',
}))

export default ts.config(
  { ignores: ['dist', 'android', 'ios'] },
  ...ts.configs.recommended,
  ...vue.configs['flat/essential'],
  { files: ['**/*.vue'], languageOptions: { parserOptions: { parser: ts.parser } } },
  {
    plugins: {
      app: {
        rules: {
          'late-event': lateEvent,
          'late-way': lateWay,
          'one-send': oneSend,
          'own-box': ownBox,
          'own-texts': ownTexts,
        },
      },
    },
  },
  {
    rules: {
      // Markup from outside is drawn by the rich text component, which cleans it; it alone switches this rule off.
      'vue/no-v-html': 'error',
      // A template translates the texts that it names. In tables of data they're in English: whoever draws one translates
      // them, and the type `English` refuses what was translated before.
      'vue/no-bare-strings-in-template': [
        'error',
        {
          attributes: {
            '/.+/': ['title', 'label', 'placeholder', 'empty', 'text', 'note', 'more', 'less', 'aria-label', 'alt'],
          },
          allowlist: ['Aimwell', ...'(),.&+-/#%!?:[]·•–—×“”'],
        },
      ],
      'vue/multi-word-component-names': 'off',
      // The build leaves out what components with `data`, `methods` or `mounted` need.
      'vue/component-api-style': ['error', ['script-setup', 'composition']],
      '@typescript-eslint/no-explicit-any': 'off',
      '@typescript-eslint/no-unused-vars': ['error', { argsIgnorePattern: '^_', ignoreRestSiblings: true }],
      'no-restricted-imports': ['error', { name: '@ionic/vue', allowImportNames: light, message }, effects],
      'no-eval': 'error',
      'no-implied-eval': 'error',
      'no-new-func': 'error',
    },
  },
  {
    files: ['app/**'],
    ignores: ['app/global/file/**', '**/*.test.ts'],
    rules: { 'app/one-send': 'error' },
  },
  { files: ['app/**'], rules: { 'app/late-way': 'error' } },
  {
    files: ['app/**/*.vue'],
    rules: { 'app/late-event': 'error', 'app/own-box': 'error', 'app/own-texts': 'error' },
  },
  {
    files: ['app/**'],
    rules: {
      'no-restricted-syntax': ['error', ...newer],
      'vue/no-restricted-syntax': ['error', ...newer, ...untranslated],
    },
  },
  {
    files: ['app/module/**/*.ts', 'app/global/base/**'],
    // What is pending in a toggle ends with the site's answer.
    ignores: ['**/*.test.ts', '**/toggle.ts'],
    rules: { 'no-restricted-syntax': ['error', ...newer, ...lasting, deletion] },
  },
  // A form begins with what the record says.
  {
    files: ['app/**/*.vue'],
    ignores: ['**/edit-*.vue'],
    rules: { 'no-restricted-syntax': ['error', ...newer, ...readOnce] },
  },
  // What a list shows is read again in place: a row that reads a field only once would go on showing the old one.
  { files: ['app/**/*-{row,card}.vue'], rules: { 'vue/no-setup-props-reactivity-loss': 'error' } },
  ...borders,
  { files: ['app/global/ui/kit/*'], rules: { 'no-restricted-imports': 'off' } },
  {
    files: ['app/**'],
    ignores: ['app/global/{request,device,file}/**', '**/*.test.ts'],
    rules: { 'no-restricted-globals': ['error', ...ways] },
  },
  {
    files: ['app/module/**'],
    ignores: ['**/*.test.ts'],
    rules: { 'no-restricted-globals': ['error', ...ways, timer] },
  },
)
