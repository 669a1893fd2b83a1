import dayjs from 'dayjs'
import { type Values } from '@/global/base/form/form-settings'
import { readInteger, readText } from '@/global/request/values'
import { t } from '@/global/language/language'
import { toAddress } from '@/global/navigation/address'
import type { Reply } from '@/global/request/reply'
import { toDateTime } from '@/global/text/dates'
import { unescapeHTML } from '@/global/text/markup'
import { getCategoryField, replaceNullCategory } from '@/global/ui/form/category-field'
import { formScreen } from '@/global/ui/form/form-screen'
import { getPrivacyFields } from '@/global/ui/form/privacy-fields'
import { EventItem } from './event'

const DAY = 'YYYY-MM-DD'
const TIME = 'HH:mm:00'

/**
 * To be called after the member has changed an event's start, with the day and the time from before. Moves the end along, so
 * that the event takes as long as before. Calendars do the same, whatever was picked first.
 */
function moveEndWithStart(event: Values, dayBefore: unknown, timeBefore: unknown): void {
  // Calculated in UTC, where every day has 24 hours.
  const toTime = (day: unknown, time: unknown) => dayjs.utc(toDateTime(day, time))
  const oldStart = toTime(dayBefore, timeBefore)
  const end = toTime(event.end_date, event.end_time)
  // The end was too early even before this change, so the member is correcting a mistake.
  if (end <= oldStart) return
  const newEnd = end.add(toTime(event.start_date, event.start_time).diff(oldStart))
  if (newEnd.isValid()) Object.assign(event, { end_date: newEnd.format(DAY), end_time: newEnd.format(TIME) })
}

function readFormValues(reply: Reply): object {
  const event = EventItem.from(reply)
  return {
    title: unescapeHTML(event.sTitle),
    description: readText(event.sDescription),
    start_date: event.getStartTimeFormatted(DAY),
    start_time: event.getStartTimeFormatted(TIME),
    end_date: event.getEndTimeFormatted(DAY),
    end_time: event.getEndTimeFormatted(TIME),
    host: unescapeHTML(event.sHost),
    location: unescapeHTML(event.sLocation),
    category_id: readInteger(event.iCategoryId),
    auth_view: readText(event.sViewPrivacy) || 'everyone',
    auth_comment: readText(event.sCommentPrivacy) || 'everyone',
  }
}

/** The form that adds or edits an event. A new event may belong to a group or a business page. */
export default formScreen(({ id, sParentType: parent_type, iParentId: parent_id }) => {
  const doneText = id ? 'Event has been updated successfully' : 'Event has been created successfully'
  return {
    title: id ? 'Edit Event' : 'Create Event',
    load: id ? { api: 'event/formedit', data: { iEventId: id }, replyNeeds: 'sTitle' } : { api: 'event/formadd' },
    data: id ? { iEventId: id } : { parent_type, parent_id },
    fill: reply => (id ? readFormValues(reply) : undefined),
    // `onChange` belongs to fields that were created before the change, so it still has the old start.
    fields: ({ category_id, start_date: oldStartDay, start_time: oldStartTime }, choices) => [
      {
        name: 'title',
        label: 'Event Name',
        placeholder: 'Event Name',
        required: 'Please enter Event Name.',
        validate: title => title.length > 64 && 'Please enter Event Name no more than 64 characters.',
      },
      {
        name: 'description',
        label: 'Description',
        placeholder: 'Description',
        kind: 'markup',
        initial: '',
      },
      {
        name: 'start_date',
        label: 'Start Date',
        kind: 'date',
        initial: dayjs().format(DAY),
        required: 'Please select start date.',
        onChange: event => moveEndWithStart(event, oldStartDay, oldStartTime),
        half: true,
      },
      {
        name: 'start_time',
        label: 'Start Time',
        kind: 'time',
        initial: dayjs().format(TIME),
        required: 'Please select start time.',
        onChange: event => moveEndWithStart(event, oldStartDay, oldStartTime),
        half: true,
      },
      {
        name: 'end_date',
        label: 'End Date',
        kind: 'date',
        initial: dayjs().add(1, 'hour').format(DAY),
        required: 'Please select end date.',
        half: true,
      },
      {
        name: 'end_time',
        label: 'End Time',
        kind: 'time',
        initial: dayjs().add(1, 'hour').format(TIME),
        required: 'Please select end time.',
        validate: (_time, { start_date, start_time, end_date, end_time }: Values) =>
          toDateTime(end_date, end_time) <= toDateTime(start_date, start_time) &&
          'End Time must be greater than Start Time.',
        half: true,
      },
      { name: 'host', label: 'Host', placeholder: 'Host', initial: '' },
      { name: 'location', label: 'Location', placeholder: 'Location', initial: '' },
      getCategoryField({ name: 'category_id', chosen: category_id, options: choices.categoryOptions }),
      ...getPrivacyFields(choices),
      { name: 'photoPath', label: 'Main Photo', kind: 'picture' },
    ],
    api: id ? 'event/edit' : 'event/create',
    file: 'photoPath',
    body: data => replaceNullCategory(data, 'category_id'),
    sendOptions: { toast: reply => reply.message || t(doneText) },
    next: ({ iEventId = id }) => (iEventId ? toAddress('event', iEventId) : '#/app/events/my'),
  }
})
