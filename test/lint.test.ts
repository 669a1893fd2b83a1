import { ESLint } from 'eslint'
import { expect, it } from 'vitest'

const eslint = new ESLint()

it.each([
  ['await waitForPicks(); await this.send("note/add", { sText })', 1],
  ['const reply = await this.find(); if (reply) await this.changeItem("note/add", reply)', 1],
  ['await nextTick(); await this.save()', 1],
  ['for (const file of files) { await read(file) } toggle(note, like)', 1],
  ['void this.find().then(sText => this.send("note/add", { sText }))', 1],
  ['const data = async () => { await waitForPicks(); return { sText } }; await this.send("note/add", data)', 0],
  ['if (!sText) { await tell("Empty"); return } await this.send("note/add", { sText })', 0],
  ['await read(); await this.send("note/list", {}, { method: "get" })', 0],
  ['await read(); await this.send("note/seen", {}, { method: "get", kind: "change" })', 1],
])('reports an action that starts only after an await: %s', async (body, faults) => {
  const code = `export class Notes { async run() { ${body} } async save() { return this.send("note/save", {}) } }`
  const [result] = await eslint.lintText(code, { filePath: 'app/module/notes.ts' })
  expect(result!.messages.filter(({ ruleId }) => ruleId === 'app/late-send')).toHaveLength(faults)
})

it.each([
  ['if (await this.send("note/add")) goToPage("#/app/notes")', 1],
  ['void this.send("note/add").then(goOn => goOn && leaveDeletedPage())', 1],
  ['if (await this.send("note/add")) this.goToPage("#/app/notes")', 0],
  ['if ((await this.send("note/add")) && !this.closed) leaveDeletedPage()', 0],
  ['await closeKeyboard(); goBack()', 0],
  ['if (await this.send("note/add")) void $modal.toast(t("Done"))', 1],
])(
  'reports navigation and dialogs after a response without a check that the screen is still open: %s',
  async (body, faults) => {
    const code = `export class Notes { async run() { ${body} } }`
    const [result] = await eslint.lintText(code, { filePath: 'app/module/notes.ts' })
    expect(result!.messages.filter(({ ruleId }) => ruleId === 'app/late-navigation')).toHaveLength(faults)
  },
)

it.each([
  ['async function add() { photo.value = await getPicture() }', 1],
  ['async function add() { const photo = await getPicture(); emit("add", photo) }', 1],
  ['const add = () => void getPicture().then(photo => emit("add", photo))', 1],
  ['const add = () => emit("add", getPicture())', 0],
  ['async function remove() { photo.value = ""; if (await vm.save()) emit("saved") }', 0],
])('reports a value that a component emits only after an await: %s', async (script, faults) => {
  const code = `<script setup lang="ts">const photo = defineModel(); const emit = defineEmits(); ${script}</script>`
  const [result] = await eslint.lintText(code, { filePath: 'app/module/notes.vue' })
  expect(result!.messages.filter(({ ruleId }) => ruleId === 'app/late-event')).toHaveLength(faults)
})

it.each([
  ['const text = ref("")', '<textarea v-model="text" />', 1],
  ['const text = ref("")', '<EditText v-model="text"><MarkupField v-model="text" /></EditText>', 0],
  ['const text = ref(""); keepEntered({ read: () => text.value })', '<textarea v-model="text" />', 0],
  ['const draft = useDraft("note")', '<textarea v-model="draft.entered.text" />', 0],
  ['const text = ref("")', '<form role="search"><input v-model="text" /></form>', 0],
])('reports a field whose text would be lost with its component: %s %s', async (script, template, faults) => {
  const code = `<script setup lang="ts">${script}</script><template>${template}</template>`
  const [result] = await eslint.lintText(code, { filePath: 'app/module/notes.vue' })
  expect(result!.messages.filter(({ ruleId }) => ruleId === 'app/lost-input')).toHaveLength(faults)
})

const rows = "[{ label: 'My Goals', path: '/goals' }]"

it.each([
  [`const rows = ${rows}`, '<b v-for="{ label } in rows" :key="label">{{ label }}</b>', 1],
  [`const rows = computed(() => ${rows} as const)`, '<b v-for="row in rows" :key="row.path">{{ row.label }}</b>', 1],
  [`const rows = ${rows} as const`, '<b v-for="{ label, path } in rows" :key="label">{{ t(label) }}{{ path }}</b>', 0],
  ['const { rows } = defineProps<{ rows: Row[] }>()', '<b v-for="{ label } in rows" :key="label">{{ label }}</b>', 0],
  ['', '<StateNote :state="isDraft && \'Draft\'" />', 1],
  ['', '<StateNote :state="isDraft && t(\'Draft\')" />', 0],
])('reports a text that a template shows without translating it: %s %s', async (script, template, faults) => {
  const code = `<script setup lang="ts">${script}</script><template>${template}</template>`
  const [result] = await eslint.lintText(code, { filePath: 'app/module/notes.vue' })
  const isFault = ({ ruleId }: { ruleId: string | null }) =>
    /^app\/untranslated-text|no-restricted-syntax$/.test(ruleId!)
  expect(result!.messages.filter(isFault)).toHaveLength(faults)
})

it.each([
  ['const kind = item.getKind()', 1],
  ['const title = `${item.sTitle}!`', 1],
  ['const kind = computed(() => item.getKind())', 0],
  ['const address = item.getUrl()', 0],
])('reports a field of a record that a component reads only once: %s', async (script, faults) => {
  const [result] = await eslint.lintText(`<script setup lang="ts">${script}</script>`, {
    filePath: 'app/module/notes.vue',
  })
  expect(result!.messages.filter(({ ruleId }) => ruleId === 'no-restricted-syntax')).toHaveLength(faults)
})

it.each([
  ["import { router } from '@/global/navigation/router'", 1],
  ["import type { Goal } from '@/module/goal/goal'", 1],
  ["import type { Address } from '@/global/navigation/history'", 0],
  ["import { toHref } from '@/global/navigation/address'", 0],
  ["import { t } from '@/global/language/language'", 0],
])('reports imports from a higher layer of global/: %s', async (code, faults) => {
  const [result] = await eslint.lintText(code, { filePath: 'app/global/text/notes.ts' })
  const isFault = ({ ruleId }: { ruleId: string | null }) => /no-restricted-imports$/.test(ruleId!)
  expect(result!.messages.filter(isFault)).toHaveLength(faults)
})
