/*
 * Fits a project's record and choices into the form that the base class runs, and turns its input
 * back into the body of a save. The state, customer address and contact go in under neutral names
 * through the constructor and come out under the project's own names in the request. After a
 * successful save the caption goes to the owner through the callback.
 */
import { idOfAddress, idOfContact } from '../../../addresses';
import type { Opening } from '../../../common/opening.svelte';
import { labels } from '../../labels';
import type { ProjectDetails, ProjectFormData, ProjectSaveRequest } from '../../records';
import { Head } from './head.svelte';

export class ProjectHead extends Head<ProjectDetails> {
  /** They follow those of its jobs. So after a change to one they are unknown, until the server has told them anew. */
  days = $state.raw<Pick<ProjectDetails, 'StartDate' | 'EndDate'> | null>(this.record);

  constructor(
    opening: Opening,
    record: ProjectDetails,
    formData: ProjectFormData | undefined,
    /** Gets the name that was saved. */
    readonly onsaved: (caption: string) => void,
  ) {
    super(opening, record, formData, {
      stateName: 'ProjectState',
      states: formData?.ProjectStateSelection,
      stateCaption: record.ProjectState?.Caption,
      stateId: record.ProjectState?.IdProjectState,
      Address: record.Address_Customer,
      Contact: record.Contact_Customer,
    });
  }

  get addressCaption(): string {
    return labels.LabelCustomerAdress;
  }

  protected get printed(): ['project', number] {
    return ['project', this.record.IdProject];
  }

  async save(): Promise<void> {
    const saved = await this.post('Projects/Save/', () => this.#request());
    // A falsy result of `post` means that nothing is reported. Otherwise the caption comes from
    // the answer, not from the input.
    if (saved) this.onsaved(saved.Caption);
  }

  #request(): ProjectSaveRequest {
    const { State, Address, Contact } = this.input;
    return {
      ...this.sharedRequest,
      IdProject: this.record.IdProject,
      ProjectState: { IdProjectState: State, ID: State },
      Address_Customer: idOfAddress(Address),
      Contact_Customer: idOfContact(Contact),
    };
  }
}
