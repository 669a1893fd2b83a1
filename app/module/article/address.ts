import { toAddress } from '@/global/navigation/address'

export const toArticle = (id: unknown): string => toAddress('goal', 'insight', id)

/** The articles about one topic. */
export const toTopic = (id: unknown): string => toAddress('goal', 'get-channel-list', id)
