/** Letters that have no accent in Unicode, but a plain form that people type in their place. */
const plainLetters: Record<string, string> = {
  đ: 'd',
  ð: 'd',
  ı: 'i',
  ł: 'l',
  ø: 'o',
  æ: 'ae',
  œ: 'oe',
  ß: 'ss',
  þ: 'th',
}

/**
 * Prepares a search text or a name for a comparison that ignores upper and lower case: many members type "tomas" for
 * "Tomás", and "lukasz" for "Łukasz". Keyboards also have different apostrophes, as in "O’Connor" and "O'Connor".
 */
export const removeAccents = (text: string): string =>
  text
    .normalize('NFD')
    .replace(/\p{M}/gu, '')
    .replace(/[đðıłøæœßþ]/giu, letter => plainLetters[letter.toLowerCase()]!)
    .replace(/[’‘ʼ´`]/g, "'")
