import { formScreen } from '@/global/ui/form/form-screen'
import { getEntrySettings } from './entry-form'

export default formScreen(({ iJournalId }) => ({ title: 'Edit Entry', ...getEntrySettings(iJournalId) }))
