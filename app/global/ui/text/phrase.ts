import { type English, translateParts } from '@/global/language/language'

type Slot = () => unknown
const drawNothing: Slot = () => ''

/**
 * A translated sentence with a link or a button in place of each "%s". A translation may have them in another order.
 *
 *     <Phrase says="by %s"><AppLink :url="author.url">{{ author.name }}</AppLink></Phrase>
 *     <Phrase says="%s and %s liked this">Ana<template #second><button>…</button></template></Phrase>
 */
function Phrase({ says }: { says: English }, { slots }: { slots: { default?: Slot; second?: Slot } }) {
  const { default: first = drawNothing, second = drawNothing } = slots
  const parts = translateParts(says, [first, second])
  return parts.map(part => (typeof part === 'string' ? part : part()))
}
Phrase.props = ['says']

export default Phrase
