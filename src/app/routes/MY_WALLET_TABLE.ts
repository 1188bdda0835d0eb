import { routes } from './entry'

export const MY_WALLET_TABLE = {
  ...routes('my_wallet/coupons', {
    coupons: { controller: 'CouponsController', file: 'index' },
    couponsRecord: { controller: 'CouponsRecordController', file: 'views/coupon_record' },
  }),
  ...routes('my_wallet/my_bank_card', {
    rebateBankAdd: { controller: 'RebateBankAddController', file: 'index' },
    editBankCardMsg: { controller: 'EditBankCardMsgController', file: 'views/add_bank_card' },
    bank_list: 'BankListController',
    rebateBank: { controller: 'RebateBankController', file: 'views/apply_cash_confirm', cache: false },
    rebateBankBranch: { controller: 'RebateBankBranchController', file: 'views/rebate_bank_branch' },
  }),
  ...routes('my_wallet/apply_cash', {
    apply_cash: { controller: 'ApplyCashController', file: 'index' },
    phone_fee_charging: 'PhoneFeeRechargeController',
  }),
  ...routes('my_wallet', {
    register_free: { controller: 'RegisterFreeController', file: 'register_free/index' },
  }),
}
