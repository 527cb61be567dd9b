/** One start page each, oldest first. The build reads this list too. */
export const packagedVersions = ['6.0', '6.1', '6.2', '6.3', '6.4', '6.5', '6.6', '6.7'] as const;
