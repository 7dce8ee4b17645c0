#pragma once

#include "Engine/UI/Screens/Popup.h"

namespace Norvex {

class PopupOverrideGroup;

// Opens popups: one at a time, over those that are open already.
//
//     const auto config = std::make_shared<BasicMessagePopupConfig>();
//     config->title = "sold_out_title";
//     config->closeActions.push_back(Delegate(this, &Shop::Leave));
//     Services::Popup()->SetNextPopup(config);
//
// Every request ends with one PopupClosedEvent or one PopupSkippedEvent, unless DisplayImmediate has refused it: wait
// for it with a PopupWatch.
class IPopupService {
public:
    virtual ~IPopupService() = default;

    // Also while one is being made.
    virtual bool Showing() const = 0;
    // The topmost view, if that is a popup.
    virtual AbstractPopup *CurrentPopup() const = 0;
    virtual std::shared_ptr<PopupConfig> CurrentPopupConfig() const = 0;

    // Over whatever is open. False where it may not open.
    virtual bool DisplayImmediate(const std::shared_ptr<PopupConfig> &config) = 0;

    // Opens it now if nothing is open, else as soon as the present popup closes. Only one can wait: a second one is
    // skipped.
    virtual void SetNextPopup(const std::shared_ptr<PopupConfig> &config) = 0;
    virtual std::shared_ptr<PopupConfig> NextPopup() const = 0;
    virtual void ClearNextPopup() = 0;

    virtual bool HasPopupConfigTypeOnStack(int32_t type) const = 0;
    // The lowest one on the stack.
    virtual AbstractPopup *GetPopupOfType(int32_t type) const = 0;

    // Closes the current popup and skips those below it. The callback takes the place of its close actions; it runs
    // at once where there is none.
    virtual void ClearPopups(Action whenClosed = {}) = 0;

    // Closes what is open, has popups made of this group's templates from now on, or of their own for none, and makes
    // some ahead of their use. It always ends with a PopupPreWarmCompleteEvent.
    virtual void SetPopupOverrideGroupAndPreWarm(PopupOverrideGroup *group) = 0;
};

}
