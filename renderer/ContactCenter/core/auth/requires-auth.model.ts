import { HttpContextToken } from '@angular/common/http';

/** Requests that set it carry the access token. */
export const REQUIRES_AUTH = new HttpContextToken(() => false);
