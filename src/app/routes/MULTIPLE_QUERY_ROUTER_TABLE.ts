import { routes } from './entry'

export const MULTIPLE_QUERY_ROUTER_TABLE = {
  ...routes('multiplequery', {
    multiple_query: {
      controller: 'MultipleQueryController',
      file: 'index',
      inner: { multiple_query_list_view: { file: 'views/multiple_query' } },
    },
    multiple_city_list: 'MultipleQueryCityController',
    disease_info: 'DiseaseInfoController',
  }),
  ...routes(
    { feature: 'multiplequery', view: 'multiple_query_list_view' },
    {
      'multiple_query.multiple_doctorInfo': {
        controller: 'MultipleDoctorInfoController',
        file: 'views/multiple_doctorinfo',
      },
      'multiple_query.multiple_deptInfo': 'MultipleDeptInfoController',
      'multiple_query.multiple_current_info': 'CurrentMultipleInfoController',
      'multiple_query.multiple_hospitalInfo': {
        controller: 'MultipleHospitalInfoController',
        file: 'views/multiple_hosptialInfo',
      },
      'multiple_query.disease_list_query': 'DiseaseListController',
      'multiple_query.disease_info_query': 'DiseaseInfoQueryController',
    },
  ),
}
