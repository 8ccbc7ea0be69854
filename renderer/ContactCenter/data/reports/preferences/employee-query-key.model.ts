/** The query parameter with the guid of an employee. Links to the report about an employee contain it. */
export const EMPLOYEE_QUERY_KEY = 'employee';
