/*
 * Lists the user's doctors, narrows them to the searched words and opens the details of one. The
 * search runs over the loaded list without a new request: found is worked out again from words and
 * the data on each read.
 */
import type { LoadedList } from '@/common/LoadedRecord'
import { textsOf } from '@/common/text'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { revisitedList } from '../revisited'
import { type ChatDoctor, MyDoctorListService } from './MyDoctorListService'

/** The doctors who have taken on one of the user's patients. */
export class MyDoctorListController extends Scope {
  readonly doctors: LoadedList<ChatDoctor>
  words = ''

  constructor(
    readonly router: Router,
    service: MyDoctorListService,
  ) {
    super()
    this.doctors = revisitedList<ChatDoctor>(
      (...answer) => service.getMyDoctorList(...answer),
      textsOf('my_doctor_list')('empty', '您还没有医生，可以选择医院添加'),
    )
  }

  /** Those with the searched words in their name, department or hospital. */
  get found() {
    // Blanks at the ends don't count: " 内科 " becomes "内科" and finds a doctor of "心内科". An empty
    // search matches any text, so it leaves in each doctor with at least one of the three fields.
    const words = this.words.trim()
    // Before the first answer data may be empty, which gives an empty list here. The match is on a
    // part of the text and minds upper and lower case.
    return (this.doctors.data ?? []).filter(({ doctorName, deptName, hospitalName }) =>
      [doctorName, deptName, hospitalName].some((text) => text?.includes(words)),
    )
  }

  open(doctorInfo: ChatDoctor) {
    this.router.go('my_doctor_details', { doctorInfo })
  }
}

VumoModule()
  .group('vumo.helvaran.patients_group.my_doctor_list.controller')
  .type('controller')
  .name('MyDoctorListController')
  .params(['Router', 'MyDoctorListService'])
  .action((...services) => new MyDoctorListController(...services))
  .build()
