/** The script `sharepoint-picker.js`, for pages that are not the client's. */
import { zoSharepointFileSelect } from './fileSelect';
import { SetDefaultAzureIntegrationSettings } from './settings';

Object.assign(window, { zoSharepointFileSelect, SetDefaultAzureIntegrationSettings });
