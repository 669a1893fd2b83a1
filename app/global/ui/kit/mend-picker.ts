import { t } from '@/global/language/language'

/*
 * Mends three faults of Ionic's calendar, and of its wheels for months and times. They have no properties for this, and a
 * calendar like that of the habits would need wheels, too, to get to a year that is far away.
 * - Screen readers don't hear which month and year is shown, nor which day is chosen, and all labels are in English.
 * - While the calendar turns to another month, a tap on a day chooses a day of the wrong month, and its arrows ignore taps.
 * - When it becomes much narrower, for example because the member splits the screen, it turns to the next month.
 */

/** `onMonth` gets the month that the calendar shows, such as "January 2027", each time that Ionic has changed something. */
export function mendPicker(picker: HTMLElement, onMonth: (month: string) => void): void {
  const root = picker.shadowRoot!
  const observer = new MutationObserver(() => {
    translateLabels(root)
    for (const day of root.querySelectorAll('.calendar-day')) {
      // Screen readers ignore this attribute, because a button can only be pressed.
      day.removeAttribute('aria-selected')
      day.ariaPressed = String(day.matches('.calendar-day-active'))
    }
    const yearButton = root.querySelector('[part=month-year-button]')
    if (!yearButton) return
    const month = yearButton.textContent
    const isOpen = picker.matches('.show-month-and-year')
    setLabel(yearButton, `${month}, ${isOpen ? t('Hide year picker') : t('Show year picker')}`)
    onMonth(month)
    turnWithoutAnimation(root)
  })
  const attributeFilter = ['aria-label', 'class']
  observer.observe(root, { subtree: true, childList: true, characterData: true, attributeFilter })
  picker.addEventListener('click', event => isOnTurningMonth(event) && event.stopPropagation(), true)
  keepMonth(picker)
}

/** How Ionic's labels begin. "Today" is followed by the date. */
const labels = [
  'Today',
  'Select a month',
  'Select a year',
  'Select an hour',
  'Select a minute',
  'Select a day period',
] as const

function translateLabels(root: ShadowRoot): void {
  for (const element of root.querySelectorAll('[aria-label]')) {
    const label = element.getAttribute('aria-label')!
    const isTranslated = labels.some(text => label.startsWith(t(text)))
    const english = labels.find(text => label.startsWith(text))
    if (english && !isTranslated) element.setAttribute('aria-label', label.replace(english, t(english)))
  }
  // Ionic has moved the labels of these two to the buttons inside of them.
  setLabel(root.querySelector('[part~=previous-button]'), t('Previous month'))
  setLabel(root.querySelector('[part~=next-button]'), t('Next month'))
}

function setLabel(element: Element | null, label: string): void {
  // Each change calls the observer again, so this must not set the same label for ever.
  if (element?.getAttribute('aria-label') !== label) element?.setAttribute('aria-label', label)
}

/** Whether a day was tapped while the calendar is between two months. It has three, and shows the one in the middle. */
function isOnTurningMonth(tap: Event): boolean {
  const months = (tap.composedPath() as Element[]).find(part => part.matches?.('.calendar-body'))
  return !!months && Math.abs(Math.abs(months.scrollLeft) - months.clientWidth) > 2
}

/** Scrolls back to the month in the middle, which is the shown one, whenever the calendar's width has changed. */
function keepMonth(picker: HTMLElement): void {
  let width = 0
  const observer = new ResizeObserver(() => {
    // The height also changes while the calendar turns to a month with more weeks.
    if (picker.clientWidth === width) return
    width = picker.clientWidth
    const months = picker.shadowRoot!.querySelector('.calendar-body')
    if (months) months.scrollLeft = months.clientWidth
  })
  observer.observe(picker)
}

/** Replaces the method with which Ionic turns to the next month after a tap on an arrow. */
function turnWithoutAnimation(root: ShadowRoot): void {
  const months = root.querySelector('.calendar-body')!
  Object.assign(months, { scrollTo: ({ left }: { left: number }) => (months.scrollLeft = left) })
}
