#pragma once

#include "Game/EventKit/Popups/EventPopupConfig.h"
#include "Game/UI/BasePopup.h"
#include "Game/UI/CanvasViewType.h"

#include "Hostside/Text/Label.h"

namespace Tarrowby {

struct BiscaneWalkSliderPopupConfig : EventPopupConfig {
    BiscaneWalkSliderPopupConfig() { type = CanvasViewType::BISCANE_WALK_SLIDER; }
    static void Describe(TypeDescription<BiscaneWalkSliderPopupConfig> type);

    std::string descriptionKey;
};

// Shows a line of text about the walk. A tap beside the popup closes it.
class BiscaneWalkSliderPopup final : public BasePopup<BiscaneWalkSliderPopupConfig> {
public:
    void Close() override;
    void OnCanvasOverlayClick() { Close(); }
    // Does nothing without a label or a text.
    static void SetText(const Ref<Label> &text, std::string_view replacement);

    static void Describe(TypeDescription<BiscaneWalkSliderPopup> type);

protected:
    bool Setup() override;

private:
    Ref<Label> descriptionText;
};

}
