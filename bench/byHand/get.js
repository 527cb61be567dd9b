export async function get(path) {
  const headers = { Authorization: `Bearer ${localStorage.accessToken}` };
  return (await fetch(`/api.json/${path}`, { headers })).json();
}
