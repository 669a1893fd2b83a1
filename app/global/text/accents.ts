/** Removes the accents from both a search text and a name before they are compared: many members type "tomas" for "Tomás". */
export const removeAccents = (text: string): string => text.normalize('NFD').replace(/\p{M}/gu, '')
