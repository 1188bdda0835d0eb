/*
 * Lists a doctor's posts page by page and lets patients praise them, comment, reply and delete
 * comments. `comment` and `reply` open the field by setting `commentAction` and emptying `foo`;
 * `submitComment` reads both, and `closeComment` ends the writing. After a comment is sent or
 * deleted, the post is fetched again and merged into the same object, so holders of that object
 * see the change. Praise is different: it is adjusted on the post itself once the service has
 * answered.
 */
import { type PageAnswer, PagedRows } from '@/common/PagedRows'
import { Sending } from '@/common/Sending'
import { textsOf } from '@/common/text'
import { ConsultDoctorMainService } from '@/modules/business/consultation/ConsultDoctorMainService'
import type { DoctorDynamic, DynamicComment } from '@/modules/business/consultation/doctor_post'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { AppointmentDoctorActionService, POSTS } from '../AppointmentDoctorActionService'
import type { DoctorKey } from '../DoctorConsultationService'
import { asUser } from './as_user'

declare module '@/screen_framework/states' {
  // Merges with the interface of the same name in the states module, adding two screens and the
  // parameters that each is opened with.
  interface Opened {
    view_full_text: { content: string }
    status_detail: { action: DoctorDynamic }
  }
}

/**
 * Compared with the string's `length`, so a text of 100 passes and 101 is refused; an emoji
 * outside the basic plane counts as two.
 */
const LONGEST = 100

/** What a doctor tells their patients, and what these say to it. */
export class DoctorPosts extends Scope {
  /** Whose posts they are. */
  doctor: DoctorKey = {}
  readonly doctorActionList: PagedRows<DoctorDynamic>
  /** What is being written: a comment on a post, or an answer to somebody's. */
  commentAction: { post: DoctorDynamic; answered?: DynamicComment } | null = null
  foo = ''
  readonly sending = new Sending()

  constructor(
    protected readonly router: Router,
    private readonly message: VumoMessageService,
    protected readonly posts: AppointmentDoctorActionService,
    protected readonly service: ConsultDoctorMainService,
  ) {
    super()
    // The arrow function reads `doctor` when a page is asked for, not at construction, and it
    // calls `loadPosts` through `this`, so a subclass can replace it.
    this.doctorActionList = new PagedRows('account', (page, answer) => this.loadPosts(page, answer), POSTS)
  }

  protected loadPosts(page: number, answer: PageAnswer<DoctorDynamic>) {
    this.posts.getDoctorAction(this.doctor, page, answer)
  }

  /** Only members of the patients' groups can write. */
  get isMember() {
    return !!this.service.scUserId
  }
  isOwn({ commentatorDoctorCode }: DynamicComment) {
    const { scUserId } = this.service
    // The first test matters: without an id of one's own, a comment that lacks a doctor code would
    // compare undefined with undefined and pass as one's own.
    return !!scUserId && commentatorDoctorCode === scUserId
  }

  viewFullText(post: DoctorDynamic) {
    this.router.go('view_full_text', { content: post.content ?? '' })
  }
  viewDetail({ id }: DoctorDynamic) {
    const open = (action: DoctorDynamic) => this.router.go('status_detail', { action })
    // The screen opens with the freshly fetched post, not with the row from the list, and only
    // once the answer is there.
    this.service.getDynamicDetail(id, open)
  }

  changePraiseStatus(post: DoctorDynamic) {
    asUser('doctor_action', () => {
      // The wanted state is fixed before the request, and the post changes only in `done`.
      // `Number` keeps a count that comes as text from being joined: '5' becomes 6, not '51'. A
      // missing count starts at 0.
      const isPraised = !post.isMyPraise
      const done = () => {
        post.isMyPraise = isPraised
        post.praiseRecordNum = Number(post.praiseRecordNum ?? 0) + (isPraised ? 1 : -1)
      }
      this.sending.start(() => this.service.changePraiseStatus(post.id, isPraised, done))
    })
  }

  /** What the field for the comment says. */
  get defualtText() {
    // Undefined both for a plain comment and for an answered one without a name; either way the
    // general label is shown.
    const name = this.commentAction?.answered?.commentatorDoctorName
    const text = textsOf('doctor_action')
    return name === undefined ? text('comment', '评论') : `${text('reply', '回复')}${name}:`
  }

  comment(post: DoctorDynamic) {
    asUser('doctor_action', () => this.write({ post }))
  }
  reply(post: DoctorDynamic, answered: DynamicComment) {
    if (!this.isMember) return
    // Answering one's own comment drops `answered`, so it is sent as a new comment on the post.
    this.write(this.isOwn(answered) ? { post } : { post, answered })
  }
  private write(action: DoctorPosts['commentAction']) {
    // `comment` and `reply` pass a fresh object each time. `submitComment` relies on that identity
    // to tell whether the field still belongs to the text it sent.
    this.commentAction = action
    this.foo = ''
  }
  closeComment() {
    // The text in `foo` stays behind here; `write` empties it at the next opening.
    this.commentAction = null
  }

  submitComment() {
    const { commentAction } = this
    if (!commentAction) return
    const { post, answered } = commentAction
    const content = this.foo
    // Both tests leave the text as it is: spaces at the ends count towards the limit and are sent
    // along, while a text of nothing but spaces is refused.
    if (content.length > LONGEST) return this.message.broadcast({ content: '当前评论字数限制为100字' })
    if (!content.trim()) return this.message.broadcast({ content: '评论内容不能为空' })
    // Undefined for a plain comment, and spreading undefined below adds no fields, so the two
    // names go out only with a reply.
    const whom = answered && {
      oriDoctorCode: answered.commentatorDoctorCode,
      oriDoctorName: answered.commentatorDoctorName,
    }
    const comment = { content, doctorDynamicsId: post.id, type: whom ? 'reply' : 'comment', ...whom } as const
    const countAlike = () =>
      post.comments?.filter((one) => this.isOwn(one) && one.content === content).length ?? 0
    // Taken before sending, since the patient may have written the same words earlier. With one
    // such comment before and two after the reload, the new one has arrived and the field closes;
    // if there is still one, the text stays for another try.
    const before = countAlike()
    // Somebody may write about another post by now.
    const close = () => this.commentAction === commentAction && this.closeComment()
    this.sending.start(() =>
      this.service.comment(
        comment,
        () => {
          close()
          this.reload(post)
        },
        // When only the answer was lost, the comment is there: it must not be sent once more.
        () => this.reload(post, () => countAlike() > before && close()),
      ),
    )
  }

  deleteComment(post: DoctorDynamic, { id, content }: DynamicComment) {
    const text = textsOf('doctor_action')
    this.message.confirm({
      title: text('deleteComment', '删除评论'),
      about: content,
      content: text('deleteTips', '删除后无法恢复。'),
      okText: text('delete', '删除'),
      isLoss: true,
      // Nothing is taken out of `post.comments` here; the reload brings the comments that are
      // left.
      onSelect: (isOk) => isOk && this.service.deleteComment(post.id, id, () => this.reload(post)),
    })
  }

  private reload(post: DoctorDynamic, onDone?: () => void) {
    this.service.getDynamicDetail(post.id, (newest) => {
      // Merging keeps the object's identity, on which the list and `countAlike` depend. `onDone`
      // has to come afterwards, because it counts the comments just merged.
      Object.assign(post, newest)
      onDone?.()
    })
  }
}

VumoModule()
  .group('vumo.helvaran.appointment.doctor_info.posts')
  .type('controller')
  .name('DoctorPosts')
  .params(['Router', 'VumoMessageService', 'AppointmentDoctorActionService', 'ConsultDoctorMainService'])
  .action((...services) => new DoctorPosts(...services))
  .build()
