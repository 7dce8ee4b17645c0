#pragma once

#include "Game/UI/BasePopup.h"
#include "Game/UI/CanvasViewType.h"

#include "Hostside/Text/Label.h"

namespace Tarrowby {

// Its title and mainText are shown as they are, not translated.
struct StateViewerPopupConfig : Norvex::GenericPopupConfig {
    StateViewerPopupConfig() { type = CanvasViewType::STATE_VIEWER; }
    static void Describe(TypeDescription<StateViewerPopupConfig> type);
};

// Shows developers a part of the player's state.
class StateViewPopup final : public BasePopup<StateViewerPopupConfig> {
public:
    // Does nothing without a label or a text.
    static void SetText(const Ref<Label> &text, std::string_view replacement);

    static void Describe(TypeDescription<StateViewPopup> type);

protected:
    bool Setup() override;

private:
    Ref<Label> bannerText;
    Ref<Label> mainText;
};

}
