/*
 * Collects a patient's name, phone, disease and hospital and sends them as a request for help with
 * costs. A submission first passes the local checks, which stop at the first problem, then goes
 * out through `sending`, and the reply decides between thanks, a note about repetition and a
 * failure text. Next to the form the page leads to an introduction and to single cases, and each
 * of these actions is recorded with the monitor first.
 */
import { DeploymentConfig } from '@/app/DeploymentConfig'
import { HttpServiceBus } from '@/app/HttpServiceBus'
import { OperationMonitor } from '@/app/services/OperationMonitor'
import type { FieldName } from '@/common/field_names'
import { isCode } from '@/common/flags'
import { Sending } from '@/common/Sending'
import { textsOf } from '@/common/text'
import type { Code } from '@/common/records'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'

const PAGE = 'health->MAIN_TAB'
const { CROWD_FUNDING_CASES, CROWD_FUNDING_PARTNER } = DeploymentConfig

/**
 * A function, so that a reset gets a fresh object instead of the one that was typed into.
 */
const empty = () => ({ PATIENT_NAME: '', PHONE_NUMBER: '', DISEASE_NAME: '', HOSPITAL_NAME: '' })

/** Patients who need help with the cost of a treatment leave their number. */
export class CrowdFundingController extends Scope {
  readonly sending = new Sending()
  readonly cases = CROWD_FUNDING_CASES
  form = empty()
  private readonly text = textsOf('crowdFunding')

  constructor(
    private readonly http: HttpServiceBus,
    private readonly router: Router,
    private readonly message: VumoMessageService,
    private readonly monitor: OperationMonitor,
  ) {
    super()
  }

  introduce() {
    this.monitor.record('crowdIntroduce', PAGE)
    this.router.go('crowdIntroduce')
  }
  viewCase(ADV_LOCAL: string) {
    this.monitor.record('crowdFundingViewCase', PAGE)
    this.router.go('homeWeb', { ADV_DATA: { ADV_LOCAL, ADV_NAME: this.text('case', '案例详情') } })
  }

  submit() {
    this.monitor.record('crowdFundingSubmit', PAGE)
    const problem = this.problem()
    // The field's name goes along with the text, so the message can be tied to its input. Nothing
    // is sent.
    if (problem) return this.message.broadcast({ content: problem[1], field: problem[0] })
    const { PATIENT_NAME, PHONE_NUMBER, DISEASE_NAME, HOSPITAL_NAME } = this.form
    this.sending.start(() =>
      this.http.connect<{ type?: Code } | null>({
        url: 'advertisement/action/AdvappActionC.jspx',
        params: {
          op: 'registCrowdInfo',
          patient_name: PATIENT_NAME,
          phone_number: PHONE_NUMBER,
          disease_name: DISEASE_NAME,
          hospital_name: HOSPITAL_NAME,
        },
        onSuccess: ({ success, data }) => {
          // A successful reply may carry null as data, hence the optional access. Type 2 selects
          // the text for people who had already registered.
          if (success) this.thank(isCode(data?.type, 2))
          else
            this.message.message({
              content: this.text('failed', '信息提交失败，请稍后再试或联系工作人员！'),
            })
        },
      }),
    )
  }

  private thank(isKnown: boolean) {
    const content = isKnown
      ? this.text('again', '信息已经提交成功，请勿重复提交！')
      : this.text('sent', '信息提交成功，{{partner}}工作人员将及时联系您！开启生命希望，我们在行动！', {
          partner: CROWD_FUNDING_PARTNER,
        })
    // The form is emptied only when this message is confirmed. After a failure the entries stay,
    // so the patient can try again without retyping.
    this.message.message({ content, onOk: () => (this.form = empty()) })
  }

  /**
   * Goes through the fields from name to hospital and returns the first problem, or null when the
   * form is complete. With only a name filled in, the answer concerns the phone, though the
   * disease and the hospital are missing too.
   */
  private problem(): [field: FieldName, text: string] | null {
    const { PATIENT_NAME, PHONE_NUMBER, DISEASE_NAME, HOSPITAL_NAME } = this.form
    if (!PATIENT_NAME) return ['name', this.text('noName', '患者姓名不能为空！')]
    if (!PHONE_NUMBER) return ['phone', this.text('noPhone', '联系电话不能空！')]
    // A 1 and exactly ten more digits. The value is not trimmed before, so a space at either end
    // is refused as well.
    if (!/^1\d{10}$/.test(PHONE_NUMBER)) return ['phone', this.text('wrongPhone', '请输入正确的手机号！')]
    if (!DISEASE_NAME) return ['disease', this.text('noDisease', '疾病名称不能为空！')]
    return HOSPITAL_NAME ? null : ['hospital', this.text('noHospital', '医院名称不能为空！')]
  }
}

VumoModule()
  .group('vumo.helvaran.crowd.controller')
  .type('controller')
  .name('CrowdFundingController')
  .params(['HttpServiceBus', 'Router', 'VumoMessageService', 'OperationMonitor'])
  .action((...services) => new CrowdFundingController(...services))
  .build()
