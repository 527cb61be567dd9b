/** What Microsoft's services answer, as far as it is read here. Their dates are UTC. */

export interface TokenAnswer {
  access_token?: string;
  refresh_token?: string;
  /** Seconds. */
  expires_in?: number;
}

/** Kept under "azureIntegration". */
export interface AzureTokenCache {
  AccessToken?: string;
  RefreshToken?: string;
  /** Milliseconds, by this device's clock. */
  ExpiresAt?: number;
  Scopes: string[];
}

export interface GraphList<Entry> {
  value?: Entry[] | null;
}

export interface IdentitySet {
  user?: { displayName?: string | null } | null;
  application?: { displayName?: string | null } | null;
}

export interface ChannelMessage {
  id: string;
  createdDateTime?: string | null;
  from?: IdentitySet | null;
  body?: { contentType?: string | null; content?: string | null } | null;
  replies?: ChannelMessage[] | null;
}

/** A file or a folder. */
export interface DriveItem {
  id: string;
  name?: string | null;
  /** Only folders have it. */
  folder?: object | null;
  webUrl?: string | null;
  /** That of a drive's root has no id. */
  parentReference?: { id?: string | null } | null;
  lastModifiedBy?: IdentitySet | null;
  lastModifiedDateTime?: string | null;
  thumbnails?: { small?: { url?: string | null } | null }[] | null;
  '@microsoft.graph.downloadUrl'?: string | null;
}

export interface UploadSession {
  uploadUrl?: string | null;
}
