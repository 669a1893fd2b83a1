import { toAddress } from '@/global/navigation/address'

export const toArticleAddress = (id: unknown): string => toAddress('goal', 'insight', id)

/** Returns the address of the screen with the articles about a topic. */
export const toTopicAddress = (id: unknown): string => toAddress('goal', 'get-channel-list', id)
