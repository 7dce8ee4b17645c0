#pragma once

#include "Engine/UI/Screens/Popup.h"

namespace Norvex {

class PopupOverrideGroup;

// Opens popups one at a time, on top of those that are already open.
//
//     const auto config = std::make_shared<BasicMessagePopupConfig>();
//     config->title = "sold_out_title";
//     config->closeActions.push_back(Delegate(this, &Shop::Leave));
//     Services::Popup()->SetNextPopup(config);
//
// Every request ends with one PopupClosedEvent or one PopupSkippedEvent, unless DisplayImmediate has refused it. Use a
// PopupWatch to wait for the end.
class IPopupService {
public:
    virtual ~IPopupService() = default;

    // Whether a popup is open, or being created.
    virtual bool Showing() const = 0;
    // The topmost view if it is a popup, or else null.
    virtual AbstractPopup *CurrentPopup() const = 0;
    virtual std::shared_ptr<PopupConfig> CurrentPopupConfig() const = 0;

    // Opens the popup on top of any others. Returns false if it may not open.
    virtual bool DisplayImmediate(const std::shared_ptr<PopupConfig> &config) = 0;

    // Opens the popup now if none is open, or else as soon as the current one closes. Only one popup can wait: a second
    // one is skipped.
    virtual void SetNextPopup(const std::shared_ptr<PopupConfig> &config) = 0;
    virtual std::shared_ptr<PopupConfig> NextPopup() const = 0;
    virtual void ClearNextPopup() = 0;

    virtual bool HasPopupConfigTypeOnStack(int32_t type) const = 0;
    // The lowest popup of this type on the stack.
    virtual AbstractPopup *GetPopupOfType(int32_t type) const = 0;

    // Closes the current popup and skips those below it. The callback replaces the popup's close actions; without an
    // open popup it is called at once.
    virtual void ClearPopups(Action whenClosed = {}) = 0;

    // Closes all popups, uses this group's templates from now on (null: the default ones), and creates some popups in
    // advance. Always ends with a PopupPreWarmCompleteEvent.
    virtual void SetPopupOverrideGroupAndPreWarm(PopupOverrideGroup *group) = 0;
};

}
