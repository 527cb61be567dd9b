/** The Web API versions that the client serves, oldest first. The build and the demonstration server read them too. */
export const packagedVersions = ['6.0', '6.1', '6.2', '6.3', '6.4', '6.5', '6.6', '6.7'] as const;

export type Version = (typeof packagedVersions)[number];

export const newestVersion = packagedVersions.at(-1) as Version;

export type OldestVersion = (typeof packagedVersions)[0];

/** With which something can have come or gone. */
export type LaterVersion = Exclude<Version, OldestVersion>;
