/*
 * Serves doctors' posts with their comments and praise. Lists cut one page out of newestPosts, and
 * each post passes through postRow together with the caller's id. The other operations fetch their
 * post through asked, which refuses when it is gone, and then change it directly.
 */
import { type Call, operation, Refusal } from '../core/operations'
import { addComment, newestPosts, postOf, postRow } from '../world/doctor_posts'

const POSTS = 'third:doctor_dynamics/'
const asked = ({ params }: Call) => {
  const post = postOf(params.doctorDynamicsId)
  if (!post) throw new Refusal('该动态已删除')
  return post
}

/** Pages begin with 0. */
const page = ({ params, userId }: Call, doctorCode?: string) => {
  const size = Number(params.pageSize)
  // Page 2 with size 10 starts at item 20.
  const first = Number(params.currentPage) * size
  return {
    DoctorDynamicsList: newestPosts(doctorCode)
      .slice(first, first + size)
      .map((post) => postRow(post, userId)),
  }
}
// A missing code becomes a dash, because page without a code is what getDynamicsInf uses to ask
// for the posts of no particular doctor.
operation(`${POSTS}getDoctorDynamicsInf`, '', (call) => page(call, call.params.doctorCode ?? '-'))
operation(`${POSTS}getDynamicsInf`, '', (call) => page(call))
operation(`${POSTS}getDynamicDetail`, '', (call) => postRow(asked(call), call.userId))

operation(`${POSTS}comment`, '', (call) => {
  const { content = '', scUserId = '', name = '', type, oriDoctorCode = '', oriDoctorName = '' } = call.params
  if (!scUserId) throw new Refusal('请先登录')
  if (!content || content.length > 100) throw new Refusal('评论内容须在1到100字之间')
  // The doctor answered is stored only for a reply; for a plain comment both fields are emptied,
  // whatever the request carries.
  const isReply = type === 'reply'
  addComment(asked(call), {
    content,
    commentatorDoctorCode: scUserId,
    commentatorDoctorName: name,
    oriDoctorCode: isReply ? oriDoctorCode : '',
    oriDoctorName: isReply ? oriDoctorName : '',
  })
})
operation(`${POSTS}deleteComment`, '', (call) => {
  const { comments } = asked(call)
  const at = comments.findIndex(({ id }) => id === call.params.commentId)
  if (at < 0) throw new Refusal('该评论已删除')
  // Removes the comment from the post's own array in place, so it must not be replaced by a
  // filtered copy.
  comments.splice(at, 1)
})
operation(`${POSTS}changePraiseStatus`, '', (call) => {
  if (!call.userId) throw new Refusal('请先登录')
  const { praisedBy } = asked(call)
  // Adding or deleting by user id means that repeating a praise or its withdrawal changes nothing.
  if (call.params.type === 'praise') praisedBy.add(call.userId)
  else praisedBy.delete(call.userId)
})
