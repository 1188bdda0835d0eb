import dayjs from 'dayjs'

/** A moment as the servers write it. */
export const serverTime = (time: dayjs.ConfigType = new Date()) => dayjs(time).format('YYYY-MM-DD HH:mm:ss')
