import { eventCategories, eventsOf, type SiteEvent } from '../content/events.ts'
import { now, toTimestamp } from '../content/days.ts'
import { addUploadedPhoto } from '../content/photos.ts'
import { relationsOf } from '../content/relations.ts'
import {
  drop,
  ensureMarkup,
  getPage,
  type Handler,
  isFound,
  requireItem,
  type Site,
  type SitePart,
  toMarkup,
} from '../site.ts'

const privacies = [
  { id: 'everyone', title: 'Everyone' },
  { id: 'friends', title: 'Friends' },
  { id: 'only_me', title: 'Only Me' },
]
const choices = { categoryOptions: eventCategories, viewOptions: privacies, commentOptions: privacies }

export function serializeEvent(site: Site, event: SiteEvent) {
  const owner = site.member(event.owner)!
  const answers = [...event.answers.values()]
  const countAnswers = (answer: number) => answers.filter(other => other === answer).length
  const me = site.me.iUserId
  const isMember = event.answers.has(me)
  return {
    iEventId: event.id,
    sTitle: event.title,
    sDescription: event.description,
    sFullPhotoUrl: event.photo,
    iUserId: owner.iUserId,
    sFullName: owner.sFullName,
    sUserImage: owner.imgIcon,
    iTimeStamp: event.made ?? now() - (event.id % 9) * 86_400 - 7200,
    iStartTime: event.start,
    iEndTime: event.end,
    sUserTimezone: event.offset,
    sLocation: event.place,
    sHost: event.host,
    sCategory: eventCategories.find(({ id }) => id === event.category)?.title ?? '',
    iCategoryId: event.category,
    sViewPrivacy: event.view,
    sCommentPrivacy: event.comment,
    bIsMember: isMember,
    ...(isMember && { iRsvp: event.answers.get(me) }),
    bIsInvited: event.invited.has(me),
    bIsResourceApproval: event.isClosed ? 1 : 0,
    bOnRequest: event.asking.has(me),
    aGuestStatistic: {
      iNumAll: answers.length,
      iNumGoing: countAnswers(2),
      iNumMaybe: String(countAnswers(1)),
      iNumNotAttending: countAnswers(0),
    },
    bCanInvite: isMember,
    bCanUploadPhotos: isMember,
    bCanComment: true,
  }
}

const event: SitePart = site => {
  const events = eventsOf(site)
  const withEvent = requireItem(({ iEventId }) => events.find(({ id }) => id === Number(iEventId)))

  const serialize = (event: SiteEvent) => serializeEvent(site, event)

  /** Creates the handler of an action on an event, such as joining it. The handler returns the changed event. */
  const createEventHandler = (
    run: (event: SiteEvent, me: number, data: Record<string, any>) => void,
    message?: string,
  ): Handler =>
    withEvent((event, { me, data }) => {
      run(event, me.iUserId, data)
      return { message, event_data: serialize(event) }
    })
  const joinEvent = (event: SiteEvent, me: number) => {
    event.invited.delete(me)
    event.answers.set(me, 2)
  }

  const orders: Record<string, (event: SiteEvent) => number> = {
    starttime: ({ start }) => Math.abs(start - now()),
    creation_date: ({ id }) => -id,
    member_count: ({ answers }) => -answers.size,
    distance: ({ place }) => place.length,
  }
  const isIn: Record<string, (event: SiteEvent) => boolean> = {
    upcoming: ({ end }) => end > now(),
    past: ({ end }) => end <= now(),
    my: ({ answers }) => answers.has(site.me.iUserId),
  }

  const updateEvent = (event: SiteEvent, { data, files }: Parameters<Handler>[0]) => {
    const start = toTimestamp(data.start_date, data.start_time)
    Object.assign(event, {
      title: toMarkup(data.title),
      description: ensureMarkup(data.description),
      start,
      end: toTimestamp(data.end_date, data.end_time),
      offset: -new Date(start * 1000).getTimezoneOffset(),
      host: toMarkup(data.host),
      place: toMarkup(data.location),
      category: Number(data.category_id ?? 0),
      view: data.auth_view,
      comment: data.auth_comment,
      ...(files[0] && { photo: files[0].url }),
    })
    return { iEventId: event.id }
  }

  return {
    allows: ['event.view', 'event.create', 'event.edit', 'event.delete'],
    requests: {
      'event/get': ({ data }) => {
        const found = events.filter(
          event =>
            (isIn[data.sView]?.(event) ?? true) &&
            (!data.sParentType || event.parent === `${data.sParentType} ${data.iParentId}`) &&
            isFound(data.sSearch, event.title, event.place) &&
            (!Number(data.iCategoryId) || event.category === Number(data.iCategoryId)),
        )
        const order = orders[data.sOrder] ?? orders.starttime!
        return getPage(
          found.sort((a, b) => order(a) - order(b)),
          data.iPage,
          data.iLimit,
        ).map(serialize)
      },
      'event/form_search': () => ({ categories: eventCategories, isAdvEvents: false }),
      'event/detail': withEvent(serialize),

      'event/addrsvp': createEventHandler((event, me, { iRsvp }) => event.answers.set(me, Number(iRsvp))),
      'event/join': createEventHandler(joinEvent, 'You are a member of this event now.'),
      'event/accept': createEventHandler(joinEvent, 'You are a member of this event now.'),
      'event/leave': createEventHandler((event, me) => event.answers.delete(me)),
      'event/reject': createEventHandler((event, me) => event.invited.delete(me)),
      'event/request': createEventHandler((event, me) => event.asking.add(me), 'Your request was sent.'),
      'event/cancel': createEventHandler((event, me) => event.asking.delete(me)),
      'event/delete': withEvent(event => drop(events, event)),

      'event/formadd': () => choices,
      'event/formedit': withEvent(event => ({
        ...serialize(event),
        ...choices,
      })),
      'event/create': call => {
        const { parent_type, parent_id } = call.data
        const made = {
          id: site.newId(),
          owner: call.me.iUserId,
          photo: '',
          made: now(),
          parent: parent_type && `${parent_type} ${parent_id}`,
          answers: new Map([[call.me.iUserId, 2]]),
          invited: new Set<number>(),
          asking: new Set<number>(),
        } as SiteEvent
        events.unshift(made)
        return { ...updateEvent(made, call), message: 'Your event was created.' }
      },
      'event/edit': withEvent(updateEvent),

      'event/getinvitepeople': withEvent(({ answers, invited }) => {
        const { friends, rows } = relationsOf(site)
        return rows(({ iUserId }) => friends.has(iUserId) && !answers.has(iUserId) && !invited.has(iUserId))
      }),
      'event/invite': withEvent(({ invited }, { data }) => {
        for (const id of data.sUserId.split(',')) invited.add(Number(id))
      }),
      'event/uploadPhotos': withEvent(({ id }, call) => addUploadedPhoto(site, call, { parent: `event/${id}` })),
    },
  }
}

export default event
