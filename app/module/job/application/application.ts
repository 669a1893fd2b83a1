import { Model } from '@/global/base/item/model'
import { renewRecords } from '@/global/request/records'
import {
  type Count,
  type Flag,
  type Id,
  isSameId,
  readInteger,
  readList,
  readText,
  type Text,
} from '@/global/request/values'
import { toAddress } from '@/global/navigation/address'

/** A note by the company's managers about an application. */
export interface Note {
  iNoteId: Id
  sContent?: Text
  iTimestamp?: Count
  /** The member has deleted the note, but the site has yet to confirm that. Until then the note is hidden. */
  bIsDeleted?: boolean
}

interface Subject {
  sModelType?: string
  sTitle?: Text
}

/** Somebody's application for a job. */
export class Application extends Model {
  override idAttribute = 'iApplicationId'
  override sModelType = 'vtjobposting_jobapply'

  declare iApplicationId?: Id
  declare sStatus?: Text
  declare aJob?: (Subject & { iJobId?: Id }) | null
  declare aCompany?: (Subject & { iCompanyId?: Id }) | null
  declare bCanViewVideoResume?: Flag
  declare bCanReject?: Flag
  declare bCanPass?: Flag
  declare iVideoId?: Id
  declare sVideoUrl?: Text
  /** The applicant's answers to the questions of the application form. */
  declare aFields?: { label?: Text; value?: Text }[] | false | null
  declare aNote?: Note[] | false | null

  /** The applicant's id, from `user`. The fields that the base class reads may belong to somebody else. */
  override getPosterId(): Id {
    return this.user?.id
  }
  override getPosterTitle(): string {
    return readText(this.user?.title)
  }
  override getTitle(): string {
    return this.getPosterTitle()
  }
  override getPosterImageSrc(): string {
    return readText(this.user?.img)
  }

  getJobTitle(): string {
    return readText(this.aJob?.sTitle)
  }
  getJobUrl(): string {
    return toAddress(this.aJob?.sModelType || 'vtjobposting_job', this.aJob?.iJobId || 0)
  }
  getCompanyTitle(): string {
    return readText(this.aCompany?.sTitle)
  }
  getCompanyUrl(): string {
    return toAddress(this.aCompany?.sModelType || 'vtjobposting_company', this.aCompany?.iCompanyId || 0)
  }
  getVideoUrl(): string {
    return readText(this.sVideoUrl)
  }
  getVideoId(): Id {
    return readInteger(this.iVideoId)
  }

  /** The notes are updated in place, so that one that is being deleted stays hidden. */
  override replaceFields(reply: object): this {
    const notes = this.getNotes()
    super.replaceFields(reply)
    this.aNote = renewRecords(notes, this.getNotes(), ({ iNoteId }) => iNoteId)
    return this
  }
  getNotes(): Note[] {
    return readList<Note>(this.aNote)
  }
  setNoteHidden(id: Id, isHidden: boolean): void {
    const note = this.getNotes().find(({ iNoteId }) => isSameId(iNoteId, id))
    if (note) note.bIsDeleted = isHidden
  }
  deleteNote(id: Id): void {
    this.aNote = this.getNotes().filter(note => !isSameId(note.iNoteId, id))
  }
}
