import type { Code } from '@/common/records'

/** What somebody wrote under a post. */
export interface DynamicComment {
  id: string
  content?: string
  /** A doctor's code, or a patient's id in the patients' groups. */
  commentatorDoctorCode?: string
  commentatorDoctorName?: string
  /** Whom it answers. */
  oriDoctorCode?: string
  oriDoctorName?: string
}

/** What a doctor tells everybody. */
export interface DoctorDynamic {
  id: string
  content?: string | null
  /** Addresses joined by ",". */
  pictures?: string | null
  /** Milliseconds. */
  createTime?: number
  isMyPraise?: boolean
  praiseRecordNum?: Code
  comments?: DynamicComment[]
  hospitalId?: string
  hospitalName?: string
  deptCode?: string
  deptName?: string
  doctorCode?: string
  doctorName?: string
  doctorTitle?: string
  doctorSex?: Code
  photo?: string
  description?: string
  isOnline?: Code
  /** The author's, in a post that was asked for alone. */
  gender?: Code
  headIconUrl?: string
}

/** The server writes line ends out: a backslash and a letter. */
export const withoutLineEnds = (text?: string | null) => (text ?? '').replace(/\\[rn]/g, '')
export const textOf = ({ content }: DoctorDynamic) => withoutLineEnds(content)
/** Addresses joined by ","; one that holds its picture has a comma of its own. */
export const addressesIn = (pictures?: string | null): string[] =>
  pictures?.match(/data:[^,]*,[^,]*|[^,]+/g) ?? []
export const picturesOf = ({ pictures }: DoctorDynamic) => addressesIn(pictures)
