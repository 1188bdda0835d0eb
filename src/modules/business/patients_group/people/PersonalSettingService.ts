/*
 * Reads and changes the user's profile on the server and writes each success into the copy on the
 * device. The requests are bound to the user who made them, so an answer that arrives after a
 * change of user does not touch the copy of the next one. The copy is updated before the caller is
 * told, and PersonalSettingController relies on this when it reads `stored` in its callback.
 */
import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { CacheServiceBus } from '@/app/CacheServiceBus'
import { HttpServiceBus } from '@/app/HttpServiceBus'
import { Current } from '@/common/Current'
import type { OnReply } from '@/common/LoadedRecord'
import { type Picture, PictureService } from '@/common/PictureService'
import type { Code } from '@/common/records'
import { textsOf } from '@/common/text'
import { Live } from '@/screen_framework/scope'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { tellRefusal } from '../refusal'

/** How the others in the patient groups see the user. */
export interface Profile {
  scUserId?: string
  userPetname?: string
  userPhoto?: string
  userPhone?: string
  userRegion?: string
  /** 2: a woman. */
  sex?: Code
}
/**
 * The fields that updateStorageCache writes; scUserId and userPhone stay as the device has them.
 */
type Changes = Partial<Pick<Profile, 'userPetname' | 'userPhoto' | 'userRegion' | 'sex'>>

const ACCOUNT = 'third:userManage/user/accountinfo/'
const { USER_ACT_INFO } = CACHE_CONSTANTS.STORAGE_CACHE

/** The user's own profile; the device keeps it in step with the server's, for the chats. */
export class PersonalSettingService extends Live {
  constructor(
    private readonly http: HttpServiceBus,
    private readonly caches: CacheServiceBus,
    private readonly current: Current,
    private readonly pictures: PictureService,
    private readonly message: VumoMessageService,
  ) {
    super()
  }

  get stored(): Profile {
    // Gives an empty object instead of nothing, so callers can read and spread it without a check.
    return this.caches.getStorageCache().get<Profile>(USER_ACT_INFO) ?? {}
  }
  /** What is empty changes nothing. */
  updateStorageCache({ userPetname, userPhoto, userRegion, sex }: Changes) {
    // modifyNickName passes only userPetname, so the other three are undefined here. Unfiltered,
    // they would overwrite the stored photo, region and sex in the spread below.
    const given = Object.entries({ userPetname, userPhoto, userRegion, sex }).filter(([, value]) => value)
    this.caches.getStorageCache().set(USER_ACT_INFO, { ...this.stored, ...Object.fromEntries(given) })
  }

  getPersonalSettingInfo(onReply: OnReply<Profile>, onError: () => void) {
    this.http.connect<Profile | null>({
      url: `${ACCOUNT}get`,
      showLoading: false,
      onSuccess: this.current.whileSame((reply) => {
        // A refused reply still reaches onReply, but leaves the copy on the device as it was.
        if (reply.success && reply.data) this.updateStorageCache(reply.data)
        onReply(reply)
      }, 'user'),
      onError,
    })
  }

  /** Whether somebody else bears the name. */
  isExistsNickName(userPetname: string, onDone: (isTaken: boolean) => void) {
    this.http.connect<{ result?: boolean } | null>({
      url: `${ACCOUNT}checkPetname`,
      params: { userPetname },
      ...tellRefusal(),
      // An answer without data or without a result counts as not taken.
      onSuccess: ({ data }) => onDone(!!data?.result),
    })
  }

  /**
   * Name and region share one request, so a caller who changes the region sends the present name
   * along.
   */
  doModifyNickName(userPetname: string, userRegion: string, onDone: () => void) {
    this.http.connect({
      url: `${ACCOUNT}update/userpetname`,
      params: { USER_ID: this.current.user.USER_ID, userPetname, userRegion },
      ...tellRefusal(),
      onSuccess: this.current.whileSame(() => {
        // Must come before onDone, whose receiver may read `stored` at once.
        this.updateStorageCache({ userPetname, userRegion })
        onDone()
      }, 'user'),
    })
  }

  /** In all groups at once. */
  modifyNickName(newPetname: string, onDone: () => void) {
    this.http.connect({
      url: 'third:groupmanage/updateUserGroupPetnameAll',
      params: { newPetname },
      showLoading: false,
      ...tellRefusal(),
      onSuccess: this.current.whileSame(() => {
        // Only the name is given, so the stored region and photo stay.
        this.updateStorageCache({ userPetname: newPetname })
        onDone()
      }, 'user'),
    })
  }

  /** `onSettled` runs in any case, before `onDone`. */
  uploadUserPhoto({ address }: Picture, onDone: () => void, onSettled: () => void) {
    // The user is marked before the upload instead of wrapping the callback in whileSame, because
    // onSettled has to run even if the user has changed by the time the reply comes.
    const isSame = this.current.mark('user')
    const text = textsOf('personal_setting')
    this.pictures.upload<{ userPhoto?: string } | null>({
      url: `${ACCOUNT}update/userphoto`,
      address,
      params: { USER_ID: this.current.user.USER_ID },
      onReply: (reply) => {
        // Comes before every early return below, so whoever waits for the upload is released in
        // each case.
        onSettled()
        if (!isSame()) return
        // No reply at all counts as a failed upload, a reply without success as a refused one, and
        // each has its own message. onDone runs for neither.
        if (!reply?.success) {
          const content = reply
            ? text('photoRefused', '上传头像失败请重试！')
            : text('photoFailed', '上传头像出错请重试！')
          return this.message.broadcast({ content })
        }
        // The server's own address for the picture is stored, not the local one that was uploaded;
        // if the reply has none, the earlier photo stays.
        this.updateStorageCache({ userPhoto: reply.data?.userPhoto })
        onDone()
      },
    })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    PersonalSettingService: PersonalSettingService
  }
}

VumoModule()
  .group('vumo.helvaran.patients_group.personal_setting.service')
  .type('service')
  .name('PersonalSettingService')
  .params(['HttpServiceBus', 'CacheServiceBus', 'Current', 'PictureService', 'VumoMessageService'])
  .action((...services) => new PersonalSettingService(...services))
  .build()
