/*
 * Refills the editing form whenever its popup is enabled, provided its context exists already.
 */
#include "groups/group_popups.h"

#include "groups/group_forms.h"
#include "groups/group_requests.h"

void EditGroupPopup::enabled() {
    BasePopup::enabled();
    if (const auto form = service<IModel>().getRootContext().getContext<EditGroupContext>("editGroup")) form->fill();
}
