import { toAddress } from '@/global/navigation/address'
import { formScreen } from '@/global/ui/form/form-screen'
import { getEditFormSettings } from './entry-fields'

export default formScreen(({ iJournalId }) => ({
  title: 'Edit Entry',
  ...getEditFormSettings(iJournalId),
  // Opens a new screen for the entry instead of going back. The old screen still has the old text, so editing there
  // would undo the change.
  next: toAddress('goal', 'journal', 'detail', iJournalId),
}))
