import { readText } from '@/global/request/values'

/** True for a missing text, too, and for one that has only spaces. */
export const isEmpty = (text: unknown): boolean => !readText(text).trim()

/** Whether a text has a web address in any place. */
export const isUrl = (text: string): boolean => /(?:ftp|https?):\/\/\S/i.test(text)

const word = String.raw`[^<>()[\]\\.,;:@"\s]+`
const email = new RegExp(
  String.raw`^(?:${word}(?:\.${word})*|".+")@(?:\[\d{1,3}(?:\.\d{1,3}){3}\]|(?:[a-z\d-]+\.)+[a-z]{2,})$`,
  'i',
)

/** Returns false if there are spaces before or after the address. */
export const isEmail = (text: string): boolean => email.test(text)
