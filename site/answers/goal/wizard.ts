import { parseDay, toIsoDay } from '../../content/days.ts'
import { goalsOf, makeGoal, makeTask } from '../../content/goals.ts'
import { categories, getScheduledTasks, plans } from '../../content/plans.ts'
import { talkOf } from '../../content/talk.ts'
import { type Handler, refuse, requireItem, type SitePart, toMarkup } from '../../site.ts'

const wizard: SitePart = site => {
  const goals = goalsOf(site)
  const withPlan = requireItem(({ id }) => plans.find(plan => plan.id === Number(id)))
  const getPlanPhoto = (id: unknown) => plans.find(plan => plan.id === Number(id))?.photo ?? ''
  const makeTasks = (newTasks: { sTitle: string; sDeadline: string }[]) =>
    newTasks.map(({ sTitle, sDeadline }) => makeTask(site.newId(), toMarkup(sTitle), toIsoDay(parseDay(sDeadline))))

  const toMarkupLines = (entries: Record<string, { sTitle: string }> = {}) =>
    Object.values(entries)
      .map(({ sTitle }) => toMarkup(sTitle))
      .join('<br />')

  /** Creates the response that tells the app which photos of the new goals it still has to upload. */
  const createUploadReply = (imgs: { id: number; url: string }[], team_id: number) =>
    imgs.length ? { is_upload: 1, imgs, team_id } : { team_id }
  let newTeam = 0

  const savePhoto: Handler = ({ data, files }) => {
    const goal = goals.find(({ id }) => id === Number(data.iGoalId))
    if (!goal) return refuse('This goal can not be found.')
    goal.photo = files[0]!.url
    return {}
  }

  return {
    requests: {
      'goal/goalCate': () => categories,
      'goal/templateCate': ({ data }) => {
        const id = Number(data.id)
        const { title = '' } = [...categories.personal, ...categories.team].find(category => category.id === id) ?? {}
        const found = plans.filter(({ aCategoryId: { individual = [], group = [] } }) =>
          [...individual, ...group].includes(id),
        )
        return {
          sTitle: title,
          sDescription: `Plans that others have followed in “${title}”.`,
          aTemplates: found.map(plan => {
            const owner = site.member(plan.owner)!
            return {
              id: plan.id,
              photo: plan.photo,
              title: plan.title,
              summary: plan.summary,
              owner_photo: owner.imgIcon,
              owner_title: owner.sTitle,
              owner_about: 'Mentor',
              milestones: getScheduledTasks(plan).map(({ label, title }) => ({ label, title })),
            }
          }),
        }
      },
      'goal/goalGet': withPlan(plan => ({
        title: plan.title,
        ...(plan.photo && { photo_id: plan.id, photo: plan.photo }),
        milestones: getScheduledTasks(plan),
      })),
      'goal/goalPersonalCreate': ({ data, me }) => {
        const made = { title: toMarkup(data.sTitle), owner: me.iUserId, photo: getPlanPhoto(data.iPhotoId) }
        const goal = makeGoal(site.newId(), { ...made, tasks: makeTasks(Object.values(data.aMilestones)) })
        goals.unshift(goal)
        return { goal_id: goal.id }
      },
      'goal/goalPersonalUpload': savePhoto,
      'goal/goalNewTeamCreate': ({ data, me }) => {
        const named = { title: toMarkup(data.sTeamName), iCategory: Number(data.iCategoryId), owner: me.iUserId }
        const [strengths, weaknesses] = [toMarkupLines(data.aStrengths), toMarkupLines(data.aWeaknesses)]
        const roadMap = {
          core: { description: toMarkupLines(data.aCores) },
          okr: { description: toMarkupLines(data.aMeasures) },
          swot: { description: [strengths, weaknesses].filter(Boolean).join('<br /><br />') },
          strengths: { description: strengths },
        }
        newTeam = talkOf(site).addTeam({ ...named, roadMap }).id
        const imgs = Object.entries<any>(data.aGoals).flatMap(([key, { sTitle, sImg, iPhotoId }]) => {
          const newTasks = Object.entries<any>(data.aMilestones).filter(([name]) => name.startsWith(key + '_'))
          const made = { title: toMarkup(sTitle), owner: me.iUserId, photo: getPlanPhoto(iPhotoId), iTeamId: newTeam }
          const goal = makeGoal(site.newId(), { ...made, tasks: makeTasks(newTasks.map(([, task]) => task)) })
          goals.unshift(goal)
          return sImg ? [{ id: goal.id, url: sImg }] : []
        })
        return createUploadReply(imgs, newTeam)
      },
      'goal/goalNewTeamUpload': call => {
        const reply = savePhoto(call)
        if (Object.keys(reply as object).length) return reply
        const waiting: { id: number; url: string }[] = JSON.parse(call.data.aUploads)
        return createUploadReply(
          waiting.filter(({ id }) => id !== Number(call.data.iGoalId)),
          newTeam,
        )
      },
      'goal/memberInvite': requireItem(({ iGoalId }) => goals.find(({ id }) => id === Number(iGoalId)))(
        (goal, { data }) => {
          for (const id of data.sIds.split(',').filter(Boolean)) goal.members.push(Number(id))
        },
      ),
    },
  }
}

export default wizard
