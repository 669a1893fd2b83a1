import { chatsOf, emoticons, type SiteChatMessage } from '../content/chats.ts'
import { now } from '../content/days.ts'
import { type SitePart, type SiteSocket, toMarkup } from '../site.ts'

const DAY = 86_400
const days: Record<string, number> = { yesterday: 1, week: 7, month: 30, quarter: 91 }
const stickers = ['🐢', '🦉', '🌻', '🚴', '🍓', '🏆']
/** Returns the path of an emoji's picture. The app looks for it in a subfolder, but the pictures are one folder above. */
const getEmojiPath = (sign: string) => `../emoji-${sign}.svg`

/** The chat "vtchat", which sends its messages over a WebSocket. */
const chatVtchat: SitePart = site => {
  const { between, write, statuses, partnersOf, files } = chatsOf(site)
  const isShownOnline = new Map<number, boolean>()
  const connections = new Map<SiteSocket, number>()

  const getMemberHash = (id: number) => `member-${id}`
  const findMemberId = (hash: unknown) => site.members.find(({ iUserId }) => getMemberHash(iUserId) === hash)?.iUserId

  const serializeMessage = ({ id, from, to, text, time, kind = 'text' as never, data }: SiteChatMessage) => ({
    iMessageId: id,
    iSenderId: from,
    iReceiverId: String(to),
    avatar: site.member(from)!.imgIcon,
    sType: kind,
    sText: text,
    data,
    sDate: new Date(time * 1000).toLocaleDateString('en-US', { weekday: 'long', month: 'long', day: 'numeric' }),
    sTime: new Date(time * 1000).toLocaleTimeString('en-US', { hour: 'numeric', minute: '2-digit' }),
  })

  const readMessage = ({ sText, iStickerId, files: sent }: Record<string, any>) => {
    if (sent) return { text: '', kind: 'file' as const, data: sent }
    if (iStickerId === undefined) return { text: toMarkup(sText) }
    return { text: `<img src="/picture/emoji-${stickers[iStickerId - 1]}.svg" width="96">`, kind: 'sticker' as const }
  }

  site.connect = socket => {
    socket.onmessage = ({ data: text }) => {
      const { action, data } = JSON.parse(String(text))
      const from = findMemberId(data.sUserIdHash)
      if (!from) return socket.close()
      site.frames.push({ action, data })
      if (action === 'authConnectionWithPlatform') {
        connections.set(socket, from)
        return socket.send(JSON.stringify({ action: 'echo', method: 'authConnectionWithPlatformRes', data: {} }))
      }
      const message = write({ from, to: Number(data.iReceiverId), ...readMessage(data) })
      const echo = JSON.stringify({ action: 'echo', method: `${action}Res`, data: serializeMessage(message) })
      for (const [line, member] of connections) if ([message.from, message.to].includes(member)) line.send(echo)
    }
    socket.onclose = () => connections.delete(socket)
  }

  const getOnlineSetting = (member: number) => ({ iIsGoOnline: Number(isShownOnline.get(member) ?? true) })

  return {
    requests: {
      'vtchat/getConfig': ({ me, port }) => ({
        config: {
          sUserIdHash: getMemberHash(me.iUserId),
          iPort: port,
          sPicUrl: '/picture/',
          aEmoticon: Object.entries(emoticons).map(([sText, sign]) => ({
            sTitle: sign,
            sText,
            sImage: getEmojiPath(sign),
          })),
          aSticker: stickers.map((sign, i) => ({ sTitle: sign, iStickerId: i + 1, sImage: getEmojiPath(sign) })),
        },
        usersettings: getOnlineSetting(me.iUserId),
      }),
      'vtchat/pingStatus': ({ me }) => getOnlineSetting(me.iUserId),
      'vtchat/updateStatusGoOnline': ({ me, data }) => {
        isShownOnline.set(me.iUserId, !!data.iStatus)
        return { message: data.iStatus ? 'You are online.' : 'You are offline.' }
      },
      'vtchat/update_agent': () => ({}),
      'vtchat/getFriendList': ({ me }) =>
        partnersOf(me.iUserId).map(({ iUserId: user_id, sFullName: full_name, imgIcon: avatar }) => {
          const status = statuses.get(user_id)
          return { user_id, full_name, avatar, status, agent: status === 'available' ? 'Mobile' : '' }
        }),
      'vtchat/threadInfo': ({ me, data }) => ({
        aMessages: between(me.iUserId, data.iFriendId).slice(-20).map(serializeMessage),
      }),
      'vtchat/getOldConversation': ({ me, data }) => ({
        aMoreMessages: between(me.iUserId, data.iUserId)
          .filter(({ time }) => time > now() - (days[data.sType] ?? 1) * DAY - DAY / 2)
          .map(serializeMessage),
      }),
      'vtchat/upload': ({ data }) => {
        const [, type = '', content = ''] = /^data:(.+?);base64,(.*)$/.exec(data.fileData) ?? []
        site.uploads.push({ type, content: Buffer.from(content, 'base64') })
        files.push(`/upload/${site.uploads.length - 1}`)
        return { id: files.length, name: data.fileName, type }
      },
    },
    open: {
      'vtchat/download': ({ data }) => ({ redirect: files[data.id - 1] }),
    },
  }
}

export default chatVtchat
