import { ListController } from '@/global/base/list/list-controller'
import { readInteger } from '@/global/request/values'
import { $viewer } from '@/global/session/viewer'
import { formScreen } from '@/global/ui/form/form-screen'
import RecipientField from '@/module/message/write/recipient-field.vue'
import { Recipients } from '@/module/message/write/recipients'
import { User } from '@/module/user/user'

const createMemberList = () =>
  new ListController({
    apiService: 'member/fetch',
    itemModel: User,
    query: { iAmountOfMember: 20, sAction: 'all', fields: 'id,title,imgIcon' },
  })

/** The form with which the owner of a listing hands it over to another member. */
export default formScreen(({ id }) => ({
  title: 'Transfer Owner',
  button: 'Submit',
  // At first nobody is chosen, and one member at most can be.
  data: { owner: new Recipients([], false, 1) },
  fields: [
    {
      name: 'owner',
      label: 'Transfer owner to',
      placeholder: 'Select member',
      kind: RecipientField,
      inputProps: { find: createMemberList, empty: 'No members found.' },
      validate({ chosen: [member] }: Recipients) {
        if (!member) return 'Please choose a member'
        return $viewer.is(member.id) && 'You already own this listing'
      },
    },
  ],
  api: 'vtlisting/transfer_owner',
  body: ({ owner }) => ({ iListingId: id, iUserId: readInteger((owner as Recipients).chosen[0]!.id) }),
}))
