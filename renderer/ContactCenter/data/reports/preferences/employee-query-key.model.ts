/** The query parameter for an employee's guid, used in links to the report about that employee. */
export const EMPLOYEE_QUERY_KEY = 'employee';
