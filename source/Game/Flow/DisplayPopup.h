#pragma once

#include "Engine/UI/Screens/PopupWatch.h"
#include "Engine/Utilities/StateActions.h"

namespace Tarrowby {

// Asks the player something in a popup. When it has closed, sets a trigger of the flow: "Affirmative" after a yes,
// otherwise "Negative", also if the popup cannot be shown. Each visit to the state sets only one.
class DisplayPopup : public Norvex::AbstractStateAction {
public:
    std::string_view AffirmativeTrigger() const;

    static void Describe(TypeDescription<DisplayPopup> type);

protected:
    // If a popup of the same type is already open, opens no other: the player's answer to the open popup counts.
    void PerformAction(Animator &animator) override;
    virtual std::shared_ptr<Norvex::PopupConfig> CreatePopupConfig(Animator &animator);
    virtual void Affirmative() { SetTrigger(AffirmativeTrigger()); }
    virtual void Close();

private:
    void Open(Animator &animator);
    void SetTrigger(std::string_view trigger);

    // A CanvasViewType.
    int32_t popupType = 0;
    const Type *popupConfig = &Type::Of<Norvex::PopupConfig>();
    // The animator's trigger that is set when the player says yes; if empty, "Affirmative".
    std::string affirmativeTrigger;

    // The animator that gets a trigger for the player's answer to the popup. Null once it has got one.
    Ref<Animator> asker;
    Norvex::PopupWatch watch;
};

}
