/** Proves that whoever redeems a sign-in's code is the one who asked for it (RFC 7636). */
export interface Proof {
  verifier: string;
  challenge: string;
  method: 'S256' | 'plain';
}

export async function makeProof(): Promise<Proof> {
  const bytes = crypto.getRandomValues(new Uint8Array(28));
  const verifier = Array.from(bytes, (byte) => byte.toString(16).padStart(2, '0')).join('');
  // Pages that came over plain http have no digests.
  if (!crypto.subtle) return { verifier, challenge: verifier, method: 'plain' };

  const digest = await crypto.subtle.digest('SHA-256', new TextEncoder().encode(verifier));
  const base64 = btoa(String.fromCharCode(...new Uint8Array(digest)));
  const challenge = base64.replaceAll('+', '-').replaceAll('/', '_').replaceAll('=', '');
  return { verifier, challenge, method: 'S256' };
}
