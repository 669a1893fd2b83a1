import { ESLint } from 'eslint'
import { expect, it } from 'vitest'

const eslint = new ESLint()

it.each([
  ['await allPicked(); await this.send("note/add", { sText })', 1],
  ['const reply = await this.find(); if (reply) await this.submit("note/add", reply)', 1],
  ['await nextTick(); await this.save()', 1],
  ['for (const file of files) { await read(file) } toggle(note, like)', 1],
  ['const data = async () => { await allPicked(); return { sText } }; await this.send("note/add", data)', 0],
  ['if (!sText) { await tell("Empty"); return } await this.send("note/add", { sText })', 0],
  ['await read(); await this.send("note/list", {}, { method: "get" })', 0],
  ['await read(); await this.send("note/seen", {}, { method: "get", kind: "change" })', 1],
])('an action begins at its tap: %s', async (body, faults) => {
  const code = `export class Notes { async run() { ${body} } async save() { return this.send("note/save", {}) } }`
  const [result] = await eslint.lintText(code, { filePath: 'app/module/notes.ts' })
  expect(result!.messages.filter(({ ruleId }) => ruleId === 'app/one-send')).toHaveLength(faults)
})
