import { $modal } from '@/global/dialog/modal'
import { t } from '@/global/language/language'
import { disableMenuSwipe } from '@/global/navigation/menu'
import { isEmail } from '@/global/text/validator'
import { formScreen } from '@/global/ui/form/form-screen'
import { emailInput } from './email-input'

export default formScreen(() => {
  disableMenuSwipe()
  return {
    backArrow: '#/app/signin',
    title: 'Forgot Password',
    text: 'An email with instructions will be sent to your email below to reset your password.',
    button: 'Send',
    fields: [
      {
        name: 'sEmail',
        label: 'Your Email',
        ...emailInput,
        required: 'Please enter your email',
        validate: email => !isEmail(email) && 'Please enter a valid email',
      },
    ],
    api: 'user/forgot',
    sendOptions: { toast: false },
    next() {
      void $modal.alert(
        t(
          'You have been sent an email with instructions on how to reset your password. If the email does not arrive within several minutes, be sure to check your spam or junk mail folders.',
        ),
      )
      return '#/app/signin'
    },
  }
})
