import {
  barbellOutline,
  calendarOutline,
  callOutline,
  clipboardOutline,
  compassOutline,
  documentTextOutline,
  eyeOutline,
  filmOutline,
  flagOutline,
  footballOutline,
  gridOutline,
  heartOutline,
  nutritionOutline,
  peopleOutline,
  ribbonOutline,
  speedometerOutline,
  sparklesOutline,
  trendingUpOutline,
} from 'ionicons/icons'
import { readList, readText } from '@/global/request/values'
import type { English, Sentence } from '@/global/language/language'
import { plainText } from '@/global/text/markup'

/** What a section lists if it isn't a text. `films` are documents that always open in a window over the road map. */
type Kind = 'documents' | 'films' | 'checkpoints'

export interface RoadMapSection {
  key: string
  /** A title that the team has written itself is `['%s', title]`, so that it isn't translated. */
  title: Sentence
  icon: string
  kind?: Kind
  /** Markup. */
  text: string
  rows: Record<string, any>[]
}

/**
 * A section: its field in the reply, its title and its icon. "custom" is the place of all sections that the team has added
 * itself.
 */
type Row = FixedRow | 'custom'
type FixedRow = [field: string, title: English, icon: string, kind?: Kind]

export const roadMapLayouts = {
  business: [
    ['mission', 'Mission Statement', flagOutline],
    ['okr', 'OKRs', ribbonOutline],
    ['swot', 'SWOT', gridOutline],
    ['vision', 'Vision Statement', eyeOutline],
    ['kpi', 'KPIs', speedometerOutline],
    ['core', 'Core Values', heartOutline],
    ['checkpoint', 'Checkpoint', compassOutline, 'checkpoints'],
    'custom',
  ],
  sports: [
    ['conditioning', 'Conditioning Program', barbellOutline, 'documents'],
    ['strengths', 'Strengths', ribbonOutline],
    ['inspiration', 'Inspiration', sparklesOutline, 'documents'],
    ['playbook', 'Playbook', footballOutline, 'documents'],
    ['schedules', 'Schedules', calendarOutline, 'documents'],
    ['improve', 'Things to Improve On', trendingUpOutline],
    ['notes', 'Coaches Notes', clipboardOutline],
    ['contact', 'Contact Info', callOutline],
    ['nutritional', 'Nutritional Plan', nutritionOutline, 'documents'],
    ['values', 'Team Values', heartOutline],
    ['roster', 'Team Roster', peopleOutline, 'documents'],
    ['hype', 'Hype Videos', filmOutline, 'films'],
    'custom',
    ['checkpoint', 'Checkpoint', compassOutline, 'checkpoints'],
  ],
} satisfies Record<string, Row[]> as Record<string, Row[]>

/** Turns the reply of the site into the sections of a road map. */
export function readSections(layout: Row[], reply: Record<string, any>): RoadMapSection[] {
  return layout.flatMap(row => (row === 'custom' ? readCustomSections(reply) : readFixedSection(row, reply)))
}

function readFixedSection([key, title, icon, kind]: FixedRow, reply: Record<string, any>): RoadMapSection {
  const section = { key, title, icon, kind }
  if (kind) return { ...section, text: '', rows: readList(reply[key]) }
  return { ...section, text: readText(reply[key]?.description), rows: [] }
}

const readCustomSections = (reply: Record<string, any>) =>
  readList(reply.custom).map(({ title, description }, i): RoadMapSection => ({
    key: `custom ${i}`,
    title: ['%s', plainText(title)],
    icon: documentTextOutline,
    text: readText(description),
    rows: [],
  }))
