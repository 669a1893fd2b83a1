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
import { type Id, readList, type Text } from '@/global/base/values'
import { plainText } from '@/global/text/markup'

/** What a section holds. `films` are documents that always open over the map. */
type Kind = 'text' | 'documents' | 'films' | 'checkpoints'

export interface Section {
  key: string
  title: string
  icon: string
  kind: Kind
  /** A text for the first kind, else rows. */
  content: unknown
}

/** The site's name for what it sends, and how that is drawn. The team's own sections stand where "custom" does. */
type Row = [field: string, title: string, icon: string, kind?: Kind] | 'custom'

export const teamMaps = {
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

interface Custom {
  id: Id
  title: Text
  description: Text
}

/** A map as the site sends it, section by section. */
export function getSections(rows: Row[], reply: Record<string, any>): Section[] {
  return rows.flatMap((row): Section | Section[] => {
    if (row === 'custom')
      return readList<Custom>(reply.custom).map(({ id, title, description }) => ({
        // An id may be the same as a name above.
        key: `custom ${id}`,
        title: plainText(title),
        icon: documentTextOutline,
        kind: 'text',
        content: description,
      }))
    const [key, title, icon, kind = 'text'] = row
    return { key, title, icon, kind, content: kind === 'text' ? reply[key]?.description : reply[key] }
  })
}
