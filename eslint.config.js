import vue from 'eslint-plugin-vue'
import ts from 'typescript-eslint'

export default ts.config(
  { ignores: ['dist', 'android', 'ios'] },
  ...ts.configs.recommended,
  ...vue.configs['flat/essential'],
  { files: ['**/*.vue'], languageOptions: { parserOptions: { parser: ts.parser } } },
  {
    rules: {
      // Markup from outside is drawn by the rich text component, which cleans it; it alone switches this rule off.
      'vue/no-v-html': 'error',
      // Whoever names a text translates it, also for the component that draws it; only tables of data are translated late.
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
      '@typescript-eslint/no-explicit-any': 'off',
      '@typescript-eslint/no-unused-vars': ['error', { argsIgnorePattern: '^_', ignoreRestSiblings: true }],
      'no-eval': 'error',
      'no-implied-eval': 'error',
      'no-new-func': 'error',
    },
  },
)
