import { Form } from '@/global/base/form/form'
import { $http2 } from '@/global/request/http2'
import { $session, startSession } from '@/global/session/session'
import { storage } from '@/global/device/storage'
import { isEmail } from '@/global/text/validator'
import { emailInput } from './email-input'

export function makeSigninForm() {
  // Measured now, because an open keyboard will make the window smaller.
  const height = window.innerHeight
  return new Form({
    data: { sEmail: '', sPassword: '' },
    fields: [
      {
        name: 'sEmail',
        label: 'EMAIL',
        ...emailInput,
        required: 'Email is empty!',
        validate: email => !isEmail(email) && 'Please enter a valid email address!',
      },
      {
        name: 'sPassword',
        label: 'PASSWORD',
        kind: 'password',
        inputProps: { name: 'password', autocomplete: 'current-password' },
        required: 'Password is empty!',
      },
    ],
    api: 'user/login',
    sendOptions: {
      // The kind `load` has a shorter timeout. That's safe here, because signing in twice does no harm.
      request: data => $http2.post('user/login', data, { kind: 'load', replyNeeds: 'token' }),
      toast: false,
      failText: 'Can not load data from server',
    },
    next(reply) {
      storage.set('device_height', String(height))
      const hasSignedInMeanwhile = $session.isOpen()
      if (!hasSignedInMeanwhile) startSession(reply)
      return '#/app/user/landing'
    },
  })
}
