export { default as UploadFiles } from './UploadFiles.svelte';
export { MultiUploadController } from './uploads.svelte';
