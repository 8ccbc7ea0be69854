/** A link to the report of one employee has the guid of the user in its address, under this key. */
export const EMPLOYEE_QUERY_KEY = 'employee';
