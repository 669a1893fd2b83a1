import { toPerson } from '../content/members.ts'
import { makePost, postsOf } from '../content/posts.ts'
import { makePoll, pollsOf, serializePoll, type SitePoll } from '../content/polls.ts'
import { drop, getPage, isFound, refuse, requireItem, type SitePart, toMarkup } from '../site.ts'

const privacies = [
  { id: 'everyone', title: 'Everyone' },
  { id: 'friend', title: 'Friends &amp; followers' },
  { id: 'owner', title: 'Only Me' },
]
const choices = { viewOptions: privacies, commentOptions: privacies }

const countVotes = ({ answers }: SitePoll) => answers.reduce((sum, { votes }) => sum + votes.size, 0)

const poll: SitePart = site => {
  const polls = pollsOf(site)
  const withPoll = requireItem(({ iPollId }) => polls.find(({ id }) => id === Number(iPollId)))

  return {
    allows: ['poll.view', 'poll.create', 'poll.edit', 'poll.delete'],
    requests: {
      'poll/fetch': ({ data, me }) => {
        const found = polls
          .filter(({ by }) => data.sView !== 'my' || by === me.iUserId)
          .filter(({ title }) => isFound(data.sSearch, title))
          .sort((a, b) => (data.sOrder === 'popular' ? countVotes(b) - countVotes(a) : b.time - a.time))
        return getPage(found, data.iPage, data.iAmountOfPoll).map(poll => serializePoll(site, poll, me))
      },
      'poll/detail': withPoll((poll, { me }) => ({ ...serializePoll(site, poll, me), ...choices, auth: poll.auth })),
      'poll/voters': withPoll(({ answers }, { data }) => {
        const voters = answers.flatMap(({ votes }) => [...votes])
        return getPage(voters, data.iPage, data.iLimit).map(voter => toPerson(site.member(voter)!))
      }),
      'poll/vote': withPoll((poll, { data, me }) => {
        const answer = poll.answers.find(({ id }) => id === Number(data.iOptionId))
        if (!answer) return refuse('There is no such answer.')
        answer.votes.add(me.iUserId)
        return { result: serializePoll(site, poll, me) }
      }),
      'poll/open': withPoll(poll => void (poll.isClosed = false)),
      'poll/close': withPoll(poll => void (poll.isClosed = true)),
      'poll/delete': withPoll(poll => drop(polls, poll)),
      'poll/formadd': () => ({ ...choices, iMaxOptions: 5 }),
      'poll/create': ({ data, me }) => {
        const poll = makePoll(site, {
          by: me.iUserId,
          title: toMarkup(data.sTitle),
          description: toMarkup(data.sDescription),
          answers: data.aOptions.map((text: string) => ({
            id: site.newId(),
            title: toMarkup(text),
            votes: new Set<number>(),
          })),
          auth: { view: data.auth_view, comment: data.auth_comment },
        })
        polls.unshift(poll)
        const { iPollId, sTitle, sDescription } = serializePoll(site, poll, me)
        const attachment = { sModelType: 'poll', iPollId, sTitle, sDescription }
        postsOf(site).unshift(
          makePost(site.newId(), me.iUserId, { sActionType: 'poll_new', aAttachments: [attachment] }),
        )
        return { iPollId, message: 'Your poll was created.' }
      },
      'poll/edit': withPoll((poll, { data }) => {
        poll.auth = { view: data.auth_view, comment: data.auth_comment }
        return { message: 'The privacy was changed.' }
      }),
    },
  }
}

export default poll
