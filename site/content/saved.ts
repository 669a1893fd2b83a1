import { perSite } from './per-site.ts'

/** The ids of the articles, quotes and board posts that the sample member has saved. */
export const savedOf = perSite(() => new Set([299, 702, 38, 36, 891]))
