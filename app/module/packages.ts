// Loaded with the packages, because nobody scrolls by keyboard before the first screen is there.
import '@/global/visit/scroll-keys'
import activity from './activity/main'
import article from './article/main'
import blog from './blog/main'
import business from './business/main'
import chat from './chat/main'
import classified from './classified/main'
import event from './event/main'
import forum from './forum/main'
import friend from './friend/main'
import request from './friend-request/main'
import goal from './goal/main'
import group from './group/main'
import habit from './habit/main'
import job from './job/main'
import journal from './journal/main'
import listing from './listing/main'
import location from './location/main'
import member from './member/main'
import message from './message/main'
import music from './music/main'
import notification from './notification/main'
import photo from './photo/main'
import poll from './poll/main'
import pressdeck from './pressdeck/main'
import resume from './resume/main'
import search from './search/main'
import setting from './setting/main'
import tunehall from './tunehall/main'
import user from './user/main'
import video from './video/main'

/**
 * The packages that load after the first screen. `main.ts` has those that load before it. If the paths of two screens match
 * an address equally well, the package that comes first wins.
 */
export default [
  activity,
  user,
  friend,
  location,
  member,
  message,
  notification,
  request,
  setting,
  search,
  photo,
  chat,
  event,
  music,
  group,
  forum,
  poll,
  goal,
  habit,
  journal,
  article,
  video,
  blog,
  listing,
  pressdeck,
  classified,
  tunehall,
  business,
  job,
  resume,
]
