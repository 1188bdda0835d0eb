import { routes } from './entry'

export const MY_PRESCRIPTION = routes('my_prescription', {
  my_prescription: { controller: 'MyPrescriptionController', file: 'index' },
})
