import vue from 'eslint-plugin-vue'
import ts from 'typescript-eslint'
import lateEvent from './lint/late-event.js'
import lateNavigation from './lint/late-navigation.js'
import lateSend from './lint/late-send.js'
import lostInput from './lint/lost-input.js'
import untranslatedText from './lint/untranslated-text.js'

/** The parts of Ionic that any file may import. The others are large, and would load with the first page. */
const light = [
  ...['IonApp', 'IonContent', 'IonIcon', 'IonSpinner', 'IonicVue'],
  ...['actionSheetController', 'alertController', 'modalController', 'toastController'],
]
const message =
  'Wrap this part of Ionic in a component in app/global/ui/kit/, so that it loads only with the screens that use it.'

/**
 * The folders of `app/global/`, lowest layer first. Files may import only from their own layer and from lower ones. Types,
 * and what `import()` loads later, may come from any of these folders.
 */
const folders = 'language device text request session visit dialog file navigation base ui'.split(' ')
/** Small files that all layers may import. */
const shared = 'request/values|dialog/modal|navigation/address'
const borders = folders.map((folder, i) => {
  const above = `^@/global/(?!(${shared})$)(${folders.slice(i + 1).join('|')})/`
  const message = `Files in ${folder}/ can't import this from a higher layer. Move what they need to ${folder}/ or a lower one: see \`folders\` in eslint.config.js.`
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
  message: 'Use `watch`, which names its sources. `watchEffect` could trigger itself, for example by starting a load.',
}

/** The build converts newer syntax for the oldest phones, but not newer browser functions and regular expressions. */
const newer = [
  'MemberExpression[property.name=/^(to(Sorted|Reversed|Spliced)|checkVisibility|startViewTransition|show(Popover|Picker))$/]',
  'MemberExpression[object.name=/^(AbortSignal|Array)$/][property.name=/^(any|timeout|fromAsync)$/]',
  'Literal[regex.pattern=/\\(\\?<[=!]/]',
].map(selector => ({
  selector,
  message: 'Replace this: the oldest phones that the app runs on (see `target` in vite.config.ts) lack it.',
}))

/** A menu row that only sends the request to delete an item would leave the member on the page of the deleted item. */
const deletion = {
  selector: "ArrayExpression > ObjectExpression > Property[key.name='api'] > Literal[value=/delete/i]",
  message: 'Create this row with `this.deletion`, which also removes the item from all lists and closes its page.',
}

const directRequests = ['fetch', 'XMLHttpRequest'].map(name => ({
  name,
  message: 'Send requests to the site with the functions in app/global/request/.',
}))
const timer = {
  name: 'setInterval',
  message:
    'Use `repeat` from app/global/visit/. `setInterval` would go on after the screen has closed, and report each failure.',
}

const record = '[object.name=/^[a-z]/][computed=false]'
/**
 * Fields of a record that a component reads only once, during its setup. The component would go on showing the old values
 * after the record has been loaded again.
 */
const readOnce = [
  `CallExpression > MemberExpression.callee${record}[property.name=/^(get(?!Id$|Type$|Url$|Reference$)|is|has|can)[A-Z]/]`,
  `MemberExpression${record}[property.name=/^[abs][A-Z]/]`,
].map(part => ({
  selector: `Program > VariableDeclaration ${part}:not(:function *)`,
  message: 'Read this in the template or in `computed`, because the record can change while it is shown.',
}))

/** Where templates have texts that members see or hear: between two tags, and in attributes. */
const places = ['VElement > VExpressionContainer', 'VAttribute[directive=true][key.argument.name!=/^(says|key)$/]']
const untranslated = places.map(place => ({
  selector: `${place} Literal[value=/^[A-Z][a-z]+( |$)/]:not(:matches(CallExpression, ObjectExpression, ArrayExpression) *):not(BinaryExpression > Literal)`,
  message: 'This text is in English. Translate it here: t(…)',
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
          'late-navigation': lateNavigation,
          'late-send': lateSend,
          'lost-input': lostInput,
          'untranslated-text': untranslatedText,
        },
      },
    },
  },
  {
    rules: {
      // HTML from the site must be sanitized, so only the rich text component may draw it. There, this rule is disabled.
      'vue/no-v-html': 'error',
      // Texts in a template must be translated there. Texts in arrays of data stay in English until a template shows them;
      // their type `English` rejects text that is translated already.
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
      // The build leaves out Vue's Options API, which components with `data`, `methods` or `mounted` need.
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
    rules: { 'app/late-send': 'error' },
  },
  { files: ['app/**'], rules: { 'app/late-navigation': 'error' } },
  {
    files: ['app/**/*.vue'],
    rules: { 'app/late-event': 'error', 'app/lost-input': 'error', 'app/untranslated-text': 'error' },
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
    ignores: ['**/*.test.ts'],
    rules: { 'no-restricted-syntax': ['error', ...newer, deletion] },
  },
  // Files named `edit-…` are forms, which read the record only once to fill in their fields.
  {
    files: ['app/**/*.vue'],
    ignores: ['**/edit-*.vue'],
    rules: { 'no-restricted-syntax': ['error', ...newer, ...readOnce] },
  },
  // Lists update their rows in place, so a row that reads a prop only once would go on showing the old value.
  { files: ['app/**/*-{row,card}.vue'], rules: { 'vue/no-setup-props-reactivity-loss': 'error' } },
  ...borders,
  { files: ['app/global/ui/kit/*'], rules: { 'no-restricted-imports': 'off' } },
  {
    files: ['app/**'],
    ignores: ['app/global/{request,device,file}/**', '**/*.test.ts'],
    rules: { 'no-restricted-globals': ['error', ...directRequests] },
  },
  {
    files: ['app/module/**'],
    ignores: ['**/*.test.ts'],
    rules: { 'no-restricted-globals': ['error', ...directRequests, timer] },
  },
)
