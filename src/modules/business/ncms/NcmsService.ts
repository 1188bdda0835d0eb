/*
 * Sends the scheme's requests to one address, where op tells them apart. Subclasses call ask for a
 * reply as it is, or askRows when they want just the rows.
 */
import { DeploymentConfig } from '@/app/DeploymentConfig'
import { HttpServiceBus } from '@/app/HttpServiceBus'
import type { OnReply } from '@/common/LoadedRecord'
import { Live } from '@/screen_framework/scope'

/** The region's insurance scheme for rural households; every request names its district. */
export abstract class NcmsService extends Live {
  constructor(private readonly http: HttpServiceBus) {
    super()
  }

  /**
   * The given params are spread last, so a key named op or areaCode would replace the common one.
   */
  protected ask<T>(op: string, params: object, onReply: OnReply<T>, onError?: () => void) {
    this.http.connect<T>({
      url: '/ncms/action/NCMSAction.jspx',
      params: { op, areaCode: DeploymentConfig.NCMS_AREA_CODE, ...params },
      showLoading: false,
      onSuccess: onReply,
      onError,
    })
  }

  /**
   * Success and message pass through unchanged, while missing data or rows become [].
   */
  protected askRows<Row>(op: string, params: object, onReply: OnReply<Row[]>, onError?: () => void) {
    this.ask<{ rows?: Row[] } | null>(
      op,
      params,
      ({ data, ...reply }) => onReply({ ...reply, data: data?.rows ?? [] }),
      onError,
    )
  }
}
