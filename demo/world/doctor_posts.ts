/*
 * Supplies the posts that doctors publish, with their praises and comments. A store builds the
 * sample posts for doctors of two hospitals; newestPosts and postOf hand out the stored objects,
 * so that changes to a post, such as those of addComment, stay in the store. postRow turns a
 * stored post into the flat row for one reader. Posts and comments draw their ids from one shared
 * counter.
 */
import { store } from '../core/operations'
import { type BookableDoctor, bookableDoctorsOf, SHOWCASE } from './booking_doctors'
import { hospitalOf } from './hospitals'
import { slide } from './pictures'

interface Comment {
  id: string
  content: string
  commentatorDoctorCode: string
  commentatorDoctorName: string
  /** Whom it answers. */
  oriDoctorCode: string
  oriDoctorName: string
  createTime: number
}
interface Post {
  id: string
  content: string
  pictures: string
  createTime: number
  hospitalId: string
  doctor: BookableDoctor
  /** The accounts that praised it. */
  praisedBy: Set<string>
  /** Praises from before. */
  praises: number
  comments: Comment[]
}

const texts = [
  '换季时血压容易波动，请坚持每天早晚各测一次，并记下来带给医生看。',
  '本周三上午的门诊照常。复诊的患者请带上最近一次的检查报告。',
  '很多人问运动多久合适：每周五天，每次三十分钟，走到微微出汗、还能说话的程度就好。刚开始的人可以从十分钟做起，每周加五分钟。如果走路时胸闷、头晕或者膝盖疼，请先停下来休息，不要硬撑，休息后仍不缓解就来医院看一看。运动前后各做五分钟拉伸，穿合脚的鞋，早晨气温低时改到下午。服用降压药或者降糖药的朋友，出门时带上药和一颗糖，最好有人同行。坚持三个月，您会看到体重和血压的变化，也会睡得更好。',
  '饮食清淡不等于不吃肉。鱼、禽、蛋和瘦肉每天轮着吃，油和盐少放一点。',
]
/** So many that they come in pages; the others have a few. */
const MANY = 25

/**
 * Counts posts and comments together, so a number is used once whichever letter stands before it.
 * The first post is D1, its comment C2 and the second post D3.
 */
let last = 0
/**
 * Everything varies with the index: the texts repeat after four posts, the first of every three
 * has pictures, and only the first post has a comment. Posts lie 29 hours apart, the newest 29
 * hours old. The earlier praises wrap at 40, so index 5 has 35 and index 6 has 2.
 */
function postsOf(hospitalId: string, doctor: BookableDoctor, count: number): Post[] {
  return Array.from({ length: count }, (_, index) => ({
    id: `D${++last}`,
    content: texts[index % texts.length],
    pictures:
      index % 3 ? '' : [slide('健康生活', '从今天开始', 'leaf'), slide('均衡饮食', '少油少盐', 'tea')].join(),
    createTime: Date.now() - (index + 1) * 29 * 3_600_000,
    hospitalId,
    doctor,
    praisedBy: new Set(),
    praises: (index * 7) % 40,
    comments: index
      ? []
      : [
          {
            id: `C${++last}`,
            content: '谢谢医生，已经开始记录了。',
            commentatorDoctorCode: 'other-patient',
            commentatorDoctorName: '热心患者',
            oriDoctorCode: '',
            oriDoctorName: '',
            createTime: Date.now() - 3_600_000,
          },
        ],
  }))
}

/**
 * Resetting the counter makes the ids start from D1 again whenever the list is rebuilt. Both
 * hospitals must have the doctors taken here, three and one, since postRow reads their fields.
 */
const posts = store<Post[]>(() => {
  last = 0
  const [first, second, third] = bookableDoctorsOf(SHOWCASE, `${SHOWCASE}01`)
  const [other] = bookableDoctorsOf('2201', '220101')
  return [
    ...postsOf(SHOWCASE, first, MANY),
    ...postsOf(SHOWCASE, second, 2),
    ...postsOf(SHOWCASE, third, 1),
    ...postsOf('2201', other, 3),
  ]
})

export const postOf = (id?: string) => posts.value.find((post) => post.id === id)

/**
 * The filter yields a new array even without a doctor code, so the sort leaves the stored order
 * alone.
 */
export const newestPosts = (doctorCode?: string) =>
  posts.value
    .filter(({ doctor }) => !doctorCode || doctor.DOCTOR_CODE === doctorCode)
    .sort((a, b) => b.createTime - a.createTime)

/**
 * The id and time are written after the spread, so they win over fields of the same name in the
 * comment passed in.
 */
export function addComment(post: Post, comment: Omit<Comment, 'id' | 'createTime'>) {
  post.comments.push({ ...comment, id: `C${++last}`, createTime: Date.now() })
}

/** As its reader sees it. */
export function postRow({ doctor, praisedBy, praises, ...post }: Post, readerId = '') {
  // The post's hospital must be known to hospitalOf; otherwise reading its row throws. The set of
  // praising accounts is taken out of the row, and the reader gets just a flag and a total: 14
  // earlier praises and 2 accounts make 16. An empty readerId stands for a reader without an
  // account.
  const { HOSPITAL_NAME } = hospitalOf(post.hospitalId)!.row
  return {
    ...post,
    isMyPraise: praisedBy.has(readerId),
    praiseRecordNum: praises + praisedBy.size,
    hospitalName: HOSPITAL_NAME,
    deptCode: doctor.DEPT_CODE,
    deptName: doctor.DEPT_NAME,
    doctorCode: doctor.DOCTOR_CODE,
    doctorName: doctor.DOCTOR_NAME,
    doctorTitle: doctor.DOCTOR_TITLE,
    doctorSex: doctor.DOCTOR_SEX,
    gender: doctor.DOCTOR_SEX,
    photo: '',
    headIconUrl: '',
    description: doctor.DOCTOR_DESC,
    isOnline: 0,
  }
}
