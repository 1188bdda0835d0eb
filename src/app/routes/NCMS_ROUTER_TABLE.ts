import { routes } from './entry'

export const NCMS_ROUTER_TABLE = {
  ...routes('ncms', {
    ncms: {
      controller: 'NcmsMainController',
      file: 'index',
      inner: { ncms_view: { controller: 'MyFamilyController', file: 'views/my_family' } },
    },
  }),
  ...routes(
    { feature: 'ncms', view: 'ncms_view' },
    {
      'ncms.famialy': { controller: 'MyFamilyController', file: 'views/my_family' },
      'ncms.famialy_member': {
        controller: 'FamilyMembersController',
        file: 'views/family_members',
        url: '/famialyMember',
      },
      'ncms.payment_record': 'PaymentRecordController',
      'ncms.out_reim': { controller: 'OutReimController', url: '/outReim' },
      'ncms.hosp_reimbursement': {
        controller: 'HospitalizationReimbursementController',
        file: 'views/hospitalization_reimbursement',
        url: '/hospReimbursement',
      },
    },
  ),
}
