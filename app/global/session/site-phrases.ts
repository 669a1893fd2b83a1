import type { Phrases } from '@/global/language/language'

/**
 * The site finds a translation by the English text. Where that text differs from the one in the app, this table has both:
 * the app's text, then the site's. Of some texts with values, the site has translated only the parts around the values.
 * Braces mark these parts, as in "%s {days}".
 */
export const siteWordings: Phrases = {
  '%1$s added a review for the business %2$s': '%1$s add a review for the business %2$s',
  '%1$s created the resume %2$s': '%1$s create the resume %2$s',
  '%1$s gave thanks for a post in the %2$s in the forum %3$s': '%1$s thanked to a post in the %2$s in the %3$s',
  '%s Comment': '%s {Comment}',
  '%s Comments': '%s {Comments}',
  '%s Like': '%s {Like}',
  '%s Likes': '%s {Likes}',
  '%s Review': '%s {review}',
  '%s Reviews': '%s {reviews}',
  '%s Share': '%s {Share}',
  '%s Shares': '%s {Shares}',
  '%s View': '%s {View}',
  '%s Views': '%s {Views}',
  '%s added a new company': '%s add a new company',
  '%s and %s': '%s {and} %s',
  '%s and %s disliked this': '%s {and} %s {disliked this}',
  '%s and %s high fived this.': '%s {and} %s {high fived this.}',
  '%s and %s more': '%s {and} %s {more}',
  '%s at %s': '%s {at} %s',
  '%s at %s %s': '%s {at} %s %s',
  '%s day': '%s {day}',
  '%s days': '%s {days}',
  '%s disliked this': '%s {disliked this}',
  '%s follower': '%s {follower}',
  '%s followers': '%s {followers}',
  '%s for %s': '%s {for} %s',
  '%s has sent a friend request': '%s {has sent a friend request}',
  '%s high fived this.': '%s {high fived this.}',
  '%s is now friends with %s': '%s is now friend with %s',
  '%s job': '%s {job}',
  '%s jobs': '%s {jobs}',
  '%s listing': '%s {listing}',
  '%s listings': '%s {listings}',
  '%s member': '%s {member}',
  '%s members': '%s {members}',
  '%s mutual friend': '%s {mutual friend}',
  '%s mutual friends': '%s {mutual friends}',
  '%s of %s at %s %s': '%s {of} %s {at} %s %s',
  '%s on Rallyon': '%s {on Rallyon}',
  '%s other': '%s {other}',
  '%s others': '%s {others}',
  '%s person disliked this': '%s {person disliked this}',
  '%s persons disliked this': '%s {persons disliked this}',
  '%s post': '%s {post}',
  '%s posts': '%s {posts}',
  '%s review': '%s {review}',
  '%s reviews': '%s {reviews}',
  '%s said:': '%s {said}:',
  '%s since last week': '%s {since last week}',
  '%s song': '%s {song}',
  '%s songs': '%s {songs}',
  '%s topic': '%s {topic}',
  '%s topics': '%s {topics}',
  '%s view': '%s {view}',
  '%s views': '%s {views}',
  '%s vote': '%s {vote}',
  '%s votes': '%s {votes}',
  "%s's Goals Shared With Me": "%s{'s Goals Shared With Me}",
  "%s's Profile": "%s{'s Profile}",
  '%s, enter your new goal here…': '%s{, enter your new goal here…}',
  'About %s': '{About} %s',
  'Add %s task here...': '{Add} %s {task here...}',
  'Add photo': 'Add Photo',
  'album %s': '{album} %s',
  'Albums of %s': '{Albums of} %s',
  'An email with instructions will be sent to your email below to reset your password.':
    'An email with instruction will be sent to your email below to reset password.',
  'and %s other song(s)': '{and} %s {other song(s)}',
  'And Much More!': '- And Much More!',
  'Answer can not be empty!': 'Answer could not be empty!',
  'Are you sure that you want to delete this company? All of the information and the jobs belonging to this company will be erased.':
    'Are you sure that you want to delete this company? All of the information and the jobs belongs to this company will be erased.',
  'Are you sure that you want to remove this applied job?': 'Are you sure that you want to remove this applied jobs?',
  'Are you sure that you want to remove this saved job?': 'Are you sure that you want to remove this saved jobs?',
  'Are you sure you want to check in at this business?': 'Are you sure you want to check in this business?',
  'Are you sure you want to delete this album?': 'Are you sure to delete this album?',
  'Are you sure you want to delete this blog entry?': 'Are you sure to delete this blog entry?',
  'Are you sure you want to delete this classified listing?': 'Are you sure to delete this classified listing?',
  'Are you sure you want to delete this comment?': 'Are you sure to delete this comment?',
  'Are you sure you want to delete this conversation?': 'Are you sure to delete this message?',
  'Are you sure you want to delete this event?': 'Are you sure to delete this event?',
  'Are you sure you want to delete this journal post?': 'Are you sure to delete this journal post?',
  'Are you sure you want to delete this photo? (*Note: This action cannot be undone)':
    'Are you sure to delete this photo? (*Note: This action cannot rollback)',
  'Are you sure you want to delete this playlist?': 'Are you sure to delete this playlist?',
  'Are you sure you want to delete this post?': 'Are you sure to delete this post?',
  'Are you sure you want to delete this song?': 'Are you sure to delete this song?',
  'Are you sure you want to delete this topic?': 'Are you sure to delete this topic?',
  'Are you sure you want to end this Job? It will force the job to be closed before its expiration date.':
    'Are you sure you want to end this Job? It will forced the job to be closed before its expiration date.',
  'Are you sure you want to mark this application as passed?':
    'Are you sure you want to set passed for this application?',
  'Are you sure you want to publish this business?': 'Are you sure you want to published this business?',
  'Are you sure you want to remove this history?': 'Are you sure to remove this history?',
  'at %s': '{at} %s',
  'Between %s and %s': '{Between} %s {and} %s',
  'Blocked successfully': 'Block successfully',
  'by %s': '{by} %s',
  'Can not get data from server': 'can not get data from server',
  'Can not process login by Facebook': 'Can not process login by facebook',
  'Chapter %s': '{Chapter} %s',
  'Comment can not be empty': 'Comment is not empty',
  'Current: %s': '{Current}: %s',
  'Currently, you do not have any playlist. Please create a new one before adding music':
    'Currently, you do not have any playlist. Please create new one before adding music',
  'Do you want to add this member to your friend list?': 'Do you want to add this member to your friend list',
  'Do you want to cancel the friend request to this member?': 'Do you want to cancel friend request to this member?',
  'Do you want to log out of the application?': 'Do you want to log out of application?',
  'Do you want to remove this member from your friend list?': 'Do you want to remove this member from your friend list',
  'Downloading %s%, please wait ...': '{Dowloading} %s{%, please wait ...}',
  'Due date': 'Due Date',
  'Edited successfully': 'Edit sucessfully',
  'Education: %s': '{Education}: %s',
  'Email %s': '{Email} %s',
  'Email %s already exists. Do you want to connect 2 accounts or create a separate account?':
    'Email %s already exists? Do you want to connect 2 accounts or create a separate account?',
  'Expired on: %s': '{Expired on}: %s',
  'Expires on': 'Expire',
  'Expires on %s': '{Expired on :} %s',
  'Expires on: %s': '{Expired on}: %s',
  'Features available:': 'Feature available:',
  'File downloaded successfully.': 'Download file successfully.',
  'Followed successfully': 'Follow successfully',
  Follower: 'Followers',
  'Goal %s': '{Goal} %s',
  'Habit Builder': '- Habit Builder',
  'Hide all from %s': '{Hide all from} %s',
  "If the person you want to invite isn't an Aimwell member, send them an invite. You will receive a notification when they join.":
    "If the person you want to invite isn't a Aimwell member, send them an invite. You will receive a notification when they join.",
  'Inspiration (insightful reading)': '- Inspiration (insightful reading)',
  'Joined successfully!': 'Joined successful!',
  'Last %s of every month at %s %s': '{Last} %s {of every month at} %s %s',
  'Last %s of every third month at %s %s': '{Last} %s {of every third month at} %s %s',
  Maybe: 'MayBe',
  'Members Voted': 'Member Voted',
  'Music in my history': 'MUSIC IN MY HISTORY',
  'My profile': 'My Profile',
  'Need a little direction? See if one of these plans applies to your goal.':
    'Need a little direction? See if one of these plans apply to your goal.',
  'Next %s': '{Next} %s',
  'No FAQs have been added.': 'No FAQs has been added.',
  'No members invited': 'No members invite',
  'No more businesses': 'No more business',
  'No more music': 'No more musics',
  'No more users.': 'No more user.',
  'No music found': 'No musics found',
  'Nutritional Plan': 'Nurtrional Plan',
  'Owner: %s': '{Owner:} %s',
  'Password must have at least 6 characters': 'Password must be longer than 6',
  'People you might know': 'People you might now',
  'Please choose at least one member for your goal!': 'Please choose at least one member to your goal!',
  'Please input Required field (%s)': '{Please input Required field (}%s)',
  'Please set deadline later than %s': '{Please set deadline larger than} %s',
  'Please write your answer.': 'Please enter Journal Description.',
  'Please write your entry.': 'Please enter Entry Description.',
  'Possible Answers': 'Posible Answers',
  'Post to your journal by tapping the pencil': 'Post to your journal by tapping the',
  'Preferred Education': 'Education Prefer',
  'Preferred Language': 'Language Prefer',
  'Previous: %s': '{Previous}: %s',
  'Rallyon (motivational community)': '- Rallyon (motivational community)',
  'Recipients can not be empty': 'Recipients is not empty',
  'Remove Members': 'Remove Rembers',
  'Search for a person by name or email address, or enter an email address to invite someone new.':
    'Search for a person in by name or email address, or enter an email address to invite someone new.',
  'Search music': 'Search musics',
  'Self-Examination Journal': '- Self-Examination Journal',
  'Send a friend request if the user(s) join(s) the network':
    'Send friend a request if the user(s) join(s) the network',
  'Series %s': '{Series} %s',
  'Songs of %s': '{Songs of} %s',
  'Start adding habits to your list with “+”': 'Start adding habits to this your list with “+”',
  'Successfully closed listing': 'Successfully close listing',
  'Successfully followed seller': 'Successfully follow seller',
  'Successfully opened listing': 'Successfully open listing',
  'Successfully unfollowed seller': 'Successfully un-follow seller',
  Support: '- Support',
  'Take a minute to sit in silence, relax and calm your mind. Try not to think about anything else except for the things in your life that you’re grateful for. If it helps, feel free to write these things down in the space below.':
    'Take a minute to sit in silence, relax and calm your mind. Try not think about anything else except for the things in your life that you’re grateful for. If it helps, feel free to write these things down in the space below.',
  'Tap a photo to set as Main Photo': 'Tab a photo to set as Main Photo',
  'Tap to undo': 'Tag to undo',
  'Task %s': '{Task} %s',
  'Terms of Service': 'Term of Service',
  'The application does not have sufficient storage permissions.':
    'application does not have sufficient storage permissions.',
  'The first email can not be empty': 'Email is not empty',
  'There are no packages': 'There is no packages',
  'There are no privacy settings for this action': 'There is no privacy settings for this action',
  'Un-block': 'Un-Block',
  'Unblocked successfully': 'Un-Block successfully',
  Unclaimed: 'UnClaimed',
  'Unfollowed successfully': 'Unfollow successfully',
  Unlike: 'UnLike',
  'Unsave Resume': 'Unsaving Resume',
  'Uploading %s%, please wait ...': '{Uploading} %s{%, please wait ...}',
  'View profile': 'View Profile',
  'View this goal’s action plan': 'View this goals action plan',
  'Vision Board (save inspiring images)': '- Vision Board (save inspiring images)',
  'Week %s': '{Week} %s',
  'Well done, %s!': '{Well done,} %s!',
  'Which of these do you want to receive email alerts about?':
    'Which of the these do you want to receive email alerts about?',
  'with %s': '{with} %s',
  'with %s and %s': '{with} %s {and} %s',
  'Would you like to accept the invite?': 'Would you like accept the invite?',
  'You already own this listing': 'You already owned this listing',
  'You can add maximum %s cover photo': 'You can add maximum {{iMaxCover}} cover photo',
  'You can add maximum %s cover photos': 'You can add maximum {{iMaxCover}} cover photos',
  'You currently do not have anybody aligned with any of your goals. Invite someone to hold you accountable.':
    'You currently do not have anybody aligned with any of your goals. Invite someone to hold your accountable.',
  'You have been sent an email with instructions on how to reset your password. If the email does not arrive within several minutes, be sure to check your spam or junk mail folders.':
    'You have been sent an email with instructions how to reset your password. If the email does not arrive within several minutes, be sure to check your spam or junk mail folders.',
  'You have not subscribed to any RSS yet.': 'You have not subscribed RSS yet.',
  'Your changes have been saved': 'Your changes has been saved',
  'Your completion date must be set beyond %s': '{Your completion date must be set beyond} %s',
  'Your settings have been updated!': 'Your settings has been updated!',
  '“%s” was completed': '“%s” {was completed}',
}

const PART_IN_BRACES = /\{(.+?)\}/g

/** Translates one of the site's texts, as a whole or only the parts in braces. Returns undefined if the site can't. */
function translateWording(wording: string, translations: Map<string, string>): string | undefined {
  const whole = translations.get(wording)
  // The site has names such as "{{iMaxCover}}" in place of "%s".
  if (whole !== undefined) return whole.replace(/\{\{\w+\}\}/g, '%s')
  const parts = Array.from(wording.matchAll(PART_IN_BRACES), ([, part]) => part!)
  const isTranslated = parts.length > 0 && parts.every(part => translations.has(part))
  return isTranslated ? wording.replace(PART_IN_BRACES, (_, part) => translations.get(part)!) : undefined
}

/** Adds translations for the app's texts that the site knows in another wording. */
export function toAppTranslations(texts: Phrases): Phrases {
  // Some of the site's phrases begin or end with a space, because they used to stand beside a value.
  const trimmed = new Map(Object.entries(texts).map(([phrase, text]) => [phrase.trim(), text.trim()]))
  const own: Phrases = {}
  for (const [text, wording] of Object.entries(siteWordings)) {
    const translation = translateWording(wording, trimmed)
    // Some phrases were lines of a list, and begin with a dash.
    if (translation) own[text] = translation.replace(/^- /, '')
  }
  // The last translation of a text counts. That's the one that the site has for exactly this text, if any.
  return { ...Object.fromEntries(trimmed), ...own, ...texts }
}
