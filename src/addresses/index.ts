export { AddressPicker, type Party } from './picker.svelte';
export { default as AddressPickerPane } from './AddressPickerPane.svelte';
export { default as PartyField } from './PartyField.svelte';
export { MergeAddressContact, type ActionButton } from './address';
export { crmLabels } from './crmLabels';
export type * from './records';
export type { CardParty } from './card';
export { default as AddressCard } from './AddressCard.svelte';
export { default as AddressInputs, type TypedAddress } from './AddressInputs.svelte';
