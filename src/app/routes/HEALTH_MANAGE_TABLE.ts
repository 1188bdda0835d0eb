import { routes } from './entry'

export const HEALTH_MANAGE_TABLE = routes(
  { feature: 'health_serve', templates: 'views/health_manage' },
  {
    weight_manage: 'WeightManageController',
    weight_add: 'WeightAddController',
    weight_standard: 'WeightStandardController',
    blood_sugar_standard: 'BloodSugarStandardController',
    blood_pressure_standard: 'BloodPressureStandardController',
  },
)
