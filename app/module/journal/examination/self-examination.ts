import { BaseController } from '@/global/base/base-controller'
import { mergeChanges, mergeNewest } from '@/global/base/form/merge-changes'
import { keepEntered } from '@/global/visit/entered'
import { Loader } from '@/global/base/load/loader'
import { type Count, readList, type Text } from '@/global/request/values'
import { $modal } from '@/global/dialog/modal'
import { t } from '@/global/language/language'
import { $http2 } from '@/global/request/http2'
import type { SendOptions } from '@/global/request/send'
import { isEmpty } from '@/global/text/validator'

interface Question {
  number?: Count
  title: Text
  /** Typed text, or HTML from the site. */
  value?: string
}

/** Returns the answers by the indexes of their questions. */
const getAnswers = (questions: object) =>
  Object.fromEntries(Object.entries(questions).map(([index, { value }]) => [index, value]))

/** The self-examination of a goal: asks one question after another, and saves all answers at the end. */
export class SelfExamination extends BaseController {
  /**
   * The questions from the site, each with its answer. Properties that the app doesn't know are sent back unchanged.
   */
  fields: Question[] = []
  /** The number of the question on the screen, from 1. */
  current = 1
  /** The answers that the site had when the questions were loaded, by the indexes of their questions. */
  private earlierAnswers: Record<string, Question['value']> = {}
  /** The answers that `skipThisStep` has removed, by the numbers of their questions. */
  private readonly skipped: Record<number, Question['value']> = {}
  readonly loader: Loader
  private readonly iGoalId: string
  private readonly entered = keepEntered({
    name: 'answers',
    read: () => this.fields,
    // Stores only the changed answers. `getChangedFields` returns their indexes. The others are loaded again, because
    // they may have been changed on the website.
    store: () => this.entered.getChangedFields().map(index => this.fields[Number(index)]),
    write: this.resumeExamination,
    isReady: () => this.fields.length > 0,
    isOnItsWay: () => this.isProcessing,
    isPreparedFirst: true,
  })

  constructor(iGoalId: string) {
    super()
    this.iGoalId = iGoalId
    this.loader = new Loader(
      'goal/goalSelf',
      { iGoalId },
      { replyNeeds: 'fields', cache: false, skipsReload: () => true, onReply: this.setQuestions },
    )
  }
  private setQuestions(reply: Record<string, unknown>): void {
    this.fields = readList<Question>(reply.fields)
    this.earlierAnswers = getAnswers(this.fields)
    this.entered.markSaved()
  }

  /**
   * Restores answers that weren't sent, and shows the question of the last one. The site may ask other questions by
   * now, so the question of each answer is found by its title.
   */
  private resumeExamination(answered: Question[]): void {
    for (const { number, title, value } of answered) {
      const questionsWithTitle = this.fields.filter(question => question.title === title)
      // Several questions may have the same title. Their numbers tell them apart.
      const question = questionsWithTitle.find(question => question.number === number) ?? questionsWithTitle[0]
      if (!question) continue
      question.value = value
      this.current = this.fields.indexOf(question) + 1
    }
  }

  get question(): Question | undefined {
    return this.fields[this.current - 1]
  }
  get isLast(): boolean {
    return this.current === this.fields.length
  }
  /** The label of the button that calls `onSave`. */
  get step(): 'Next' | 'Save' {
    return this.isLast ? 'Save' : 'Next'
  }

  /** Goes on to the next question. After the last one, sends all answers. A missing answer only shows a message. */
  async onSave(): Promise<void> {
    if (!this.question || this.isProcessing) return
    if (isEmpty(this.question.value)) return $modal.alert(t('Please input your Answer'))
    if (this.isLast) await this.onSubmit()
    else this.current++
  }

  /**
   * Goes on to the next question. The current one is left without an answer, unless it has one from an earlier examination:
   * whoever skips it then has nothing to add. The last question can't be skipped.
   */
  skipThisStep(): void {
    if (!this.earlierAnswers[this.current - 1]) {
      this.skipped[this.current] = this.question!.value
      this.question!.value = ''
    }
    this.current++
  }

  /** Whether going back leads to the previous question, and not away from the screen. */
  get canStepBack(): boolean {
    return this.current > 1 && !this.isProcessing
  }
  /** Goes back to the previous question, and restores the answer that it had before it was skipped. */
  stepBack(): void {
    if (!this.canStepBack) return this.goBack()
    this.current--
    this.question!.value ||= this.skipped[this.current] ?? ''
  }

  /** Adds the answers that were changed elsewhere. Returns true if one of them was changed here, too. */
  private mergeNewestAnswers(reply: Record<string, unknown>): boolean {
    const { current, fields } = this
    const changed = this.entered.getChangedFields().map(index => fields[Number(index)]!)
    const answersBefore = getAnswers(this.entered.getSavedValues())
    this.setQuestions(reply)
    const newestAnswers = getAnswers(this.fields)
    this.resumeExamination(changed)
    this.current = current
    return mergeChanges(getAnswers(this.fields), answersBefore, newestAnswers)
  }

  /** Sends all answers, and leaves the screen once the site has saved them. */
  private async onSubmit(): Promise<void> {
    const { iGoalId } = this
    const api = 'goal/goalSaveExamination'
    const options: SendOptions = {
      request: async () => {
        await mergeNewest(this.loader, this.mergeNewestAnswers)
        this.entered.markUnsure()
        return $http2.post(api, { iGoalId, aFields: this.fields }, { replyNeeds: 'nothing' })
      },
      replyNeeds: 'nothing',
      failText: 'Cannot save self-examination',
      onSuccess: this.entered.markSaved,
    }
    if (await this.send(api, { iGoalId }, options)) this.goBack()
  }
}
