import { Capacitor } from '@capacitor/core'

/*
 * The cursor in a `RichBox`. Its text may have blocks, each of which stands for something that the box can't show, such as a
 * video. To the cursor, a block is like a single character. Browsers let the cursor into a block all the same, and whatever
 * is typed there is lost.
 */

const findBlocks = (box: HTMLElement) => [...box.querySelectorAll('[contenteditable=false]')]

/** Returns the place before an element, as the methods of a selection expect it. */
function getPlaceBefore(element: Element): [parent: Node, index: number] {
  const parent = element.parentNode!
  return [parent, [...parent.childNodes].indexOf(element)]
}

function placeCursorBehind(element: Element): void {
  const selection = getSelection()!
  selection.collapse(...getPlaceBefore(element))
  // Goes over the element as the arrow key does. `collapse` could lead to a place between two paragraphs, where Chrome loses
  // letters of a word that the keyboard composes.
  selection.modify('move', 'forward', 'character')
}

/** If the cursor is in a block, for example after a tap on the block or below it, this puts the cursor behind that block. */
export function leaveBlock(box: HTMLElement): void {
  const selection = getSelection()!
  if (!selection.rangeCount) return
  const { startContainer, endContainer, endOffset } = selection.getRangeAt(0)
  const block = findBlocks(box).find(block => block.contains(startContainer))
  if (!block) return
  if (block.contains(endContainer)) placeCursorBehind(block)
  // The member is extending a selection backwards, and has reached the block. Now the whole block is selected.
  else selection.setBaseAndExtent(endContainer, endOffset, ...getPlaceBefore(block))
}

/** Puts the cursor behind a tapped emoticon or picture. The tap itself doesn't move it. */
export function leaveTappedPicture({ target }: Event): void {
  if (target instanceof HTMLImageElement) placeCursorBehind(target)
}

/**
 * Puts the cursor at the end of the text when the box gets the focus, for example from the keyboard's key "Next". Browsers
 * would put it before the first letter. If the member has tapped the text, browsers then move the cursor there.
 */
export function placeCursorAtEnd(box: HTMLElement): void {
  const selection = getSelection()!
  const isWhereMemberLeftIt = box.contains(selection.anchorNode) && selection.anchorOffset > 0
  if (isWhereMemberLeftIt) return
  selection.collapse(box, 0)
  // jsdom lacks this method.
  selection.modify?.('move', 'forward', 'documentboundary')
}

/**
 * Deletes the selected text before the keyboard composes a word in its place, if the text has blocks or line breaks.
 * Otherwise, Chrome would lose the word, or write its letters in reverse. An iPhone makes no such mistake, but would lose
 * the word's first letter after a deletion.
 */
export function deleteSelectedLines(box: HTMLElement): void {
  if (Capacitor.getPlatform() === 'ios') return
  const selection = getSelection()!
  // Once the word is being composed, it's selected itself, but a word has neither blocks nor line breaks.
  const hasBlocks = !selection.isCollapsed && findBlocks(box).some(block => selection.containsNode(block))
  if (hasBlocks || selection.toString().includes('\n')) document.execCommand('delete')
}

/** Returns the block that the delete key should remove. A browser would remove all blocks between two paragraphs at once. */
export function findDeletedBlock(box: HTMLElement, event: InputEvent): Element | undefined {
  const isForward = event.inputType === 'deleteContentForward'
  const isBackward = event.inputType === 'deleteContentBackward'
  const [range] = event.getTargetRanges()
  if (!range || !getSelection()!.isCollapsed || !(isForward || isBackward)) return undefined
  // The event only has a `StaticRange`, which lacks the method `intersectsNode`.
  const deleted = document.createRange()
  deleted.setStart(range.startContainer, range.startOffset)
  deleted.setEnd(range.endContainer, range.endOffset)
  const blocks = findBlocks(box).filter(block => deleted.intersectsNode(block))
  return isForward ? blocks[0] : blocks.at(-1)
}
