import { toAddress } from '@/global/navigation/address'

export const toArticleAddress = (id: unknown): string => toAddress('goal', 'insight', id)

/** The articles about one topic. */
export const toTopicAddress = (id: unknown): string => toAddress('goal', 'get-channel-list', id)
