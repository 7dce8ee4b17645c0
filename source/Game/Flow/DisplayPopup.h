#pragma once

#include "Engine/UI/Screens/PopupWatch.h"
#include "Engine/Utilities/StateActions.h"

namespace Tarrowby {

// Has the flow ask the player something: it opens a popup and sets a trigger when that has closed, "Affirmative" after
// the answer yes, "Negative" after any other, and where the popup cannot be shown.
class DisplayPopup final : public Norvex::AbstractStateAction {
public:
    static void Describe(TypeDescription<DisplayPopup> type);

protected:
    void PerformAction(Animator &animator) override;

private:
    // See CanvasViewType.
    int32_t popupType = 0;
    // The class of the popup's configuration.
    std::string popupConfig = "Norvex.PopupConfig";

    Norvex::PopupWatch watch;
};

}
