import { forSampleMember, perMember } from './per-site.ts'

/** The ids of the articles, quotes and board posts that a member has saved. */
export const savedOf = perMember(site => new Set(forSampleMember(site, [299, 702, 38, 36, 891])))
