import { routes } from './entry'

export const HOSPITAL_NAVIGATION_ROUTER_TABLE = routes('hospital_navigation', {
  hospital_navigation: { controller: 'HospitalNavigationController', file: 'index', cache: false },
  navigation_deptinfo: { controller: 'NavigationDeptInfoController', file: 'views/navigation_deptInfo' },
  navigation_departmentInfo: 'NavigationDepartmentInfoController',
  navigation_out: 'OutNavigationController',
  department_column: 'DepartmentcolumnController',
})
