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
import type { Sentence } from '@/global/language/language'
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

/** A section that every team of the same category has. Its `key` is also its field in the reply. */
type FixedSection = Pick<RoadMapSection, 'key' | 'title' | 'icon' | 'kind'>

/** The sections of a road map from top to bottom. "custom" is the place of those that the team has added itself. */
type Layout = (FixedSection | 'custom')[]

export const roadMapLayouts: Record<'business' | 'sports', Layout> = {
  business: [
    { key: 'mission', title: 'Mission Statement', icon: flagOutline },
    { key: 'okr', title: 'OKRs', icon: ribbonOutline },
    { key: 'swot', title: 'SWOT', icon: gridOutline },
    { key: 'vision', title: 'Vision Statement', icon: eyeOutline },
    { key: 'kpi', title: 'KPIs', icon: speedometerOutline },
    { key: 'core', title: 'Core Values', icon: heartOutline },
    { key: 'checkpoint', title: 'Checkpoint', icon: compassOutline, kind: 'checkpoints' },
    'custom',
  ],
  sports: [
    { key: 'conditioning', title: 'Conditioning Program', icon: barbellOutline, kind: 'documents' },
    { key: 'strengths', title: 'Strengths', icon: ribbonOutline },
    { key: 'inspiration', title: 'Inspiration', icon: sparklesOutline, kind: 'documents' },
    { key: 'playbook', title: 'Playbook', icon: footballOutline, kind: 'documents' },
    { key: 'schedules', title: 'Schedules', icon: calendarOutline, kind: 'documents' },
    { key: 'improve', title: 'Things to Improve On', icon: trendingUpOutline },
    { key: 'notes', title: 'Coaches Notes', icon: clipboardOutline },
    { key: 'contact', title: 'Contact Info', icon: callOutline },
    { key: 'nutritional', title: 'Nutritional Plan', icon: nutritionOutline, kind: 'documents' },
    { key: 'values', title: 'Team Values', icon: heartOutline },
    { key: 'roster', title: 'Team Roster', icon: peopleOutline, kind: 'documents' },
    { key: 'hype', title: 'Hype Videos', icon: filmOutline, kind: 'films' },
    'custom',
    { key: 'checkpoint', title: 'Checkpoint', icon: compassOutline, kind: 'checkpoints' },
  ],
}

/** Turns the reply of the site into the sections of a road map. */
export function readSections(layout: Layout, reply: Record<string, any>): RoadMapSection[] {
  return layout.flatMap(part => (part === 'custom' ? readCustomSections(reply) : readFixedSection(part, reply)))
}

function readFixedSection(section: FixedSection, reply: Record<string, any>): RoadMapSection {
  const content = reply[section.key]
  if (section.kind) return { ...section, text: '', rows: readList(content) }
  return { ...section, text: readText(content?.description), rows: [] }
}

const readCustomSections = (reply: Record<string, any>) =>
  readList(reply.custom).map(({ title, description }, i): RoadMapSection => ({
    key: `custom ${i}`,
    title: ['%s', plainText(title)],
    icon: documentTextOutline,
    text: readText(description),
    rows: [],
  }))
