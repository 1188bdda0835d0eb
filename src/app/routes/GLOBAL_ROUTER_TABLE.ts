import { MAIN_VIEW, type RouteTable } from '@/screen_framework/states'

export const GLOBAL_ROUTER_TABLE = {
  upgrade: { url: '/upgrade', views: { [MAIN_VIEW]: { templateUrl: 'include/upgrade' } } },
} satisfies RouteTable
