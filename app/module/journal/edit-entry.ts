import { toAddress } from '@/global/navigation/address'
import { formScreen } from '@/global/ui/form/form-screen'
import { getEntrySettings } from './entry-form'

export default formScreen(({ iJournalId }) => ({
  title: 'Edit Entry',
  ...getEntrySettings(iJournalId),
  // The entry opens anew: whoever went on writing in the old text would undo the change.
  next: toAddress('goal', 'journal', 'detail', iJournalId),
}))
