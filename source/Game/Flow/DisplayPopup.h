#pragma once

#include "Engine/UI/Screens/PopupWatch.h"
#include "Engine/Utilities/StateActions.h"

namespace Tarrowby {

// Has the flow ask the player something: it opens a popup and sets a trigger when that has closed, "Affirmative" after
// the answer yes, "Negative" after any other, and where the popup cannot be shown. It answers once for each visit.
class DisplayPopup : public Norvex::AbstractStateAction {
public:
    std::string_view AffirmativeTrigger() const;

    static void Describe(TypeDescription<DisplayPopup> type);

protected:
    // A popup of the same type that is open already is left to answer.
    void PerformAction(Animator &animator) override;
    virtual std::shared_ptr<Norvex::PopupConfig> CreatePopupConfig(Animator &animator);
    virtual void Affirmative() { SetTrigger(AffirmativeTrigger()); }
    virtual void Close();

private:
    void Open(Animator &animator);
    void SetTrigger(std::string_view trigger);

    // See CanvasViewType.
    int32_t popupType = 0;
    // The class of the popup's configuration.
    const Type *popupConfig = &Type::Of<Norvex::PopupConfig>();
    // In place of "Affirmative".
    std::string affirmativeTrigger;

    // Until it has been answered.
    Ref<Animator> asker;
    Norvex::PopupWatch watch;
};

}
