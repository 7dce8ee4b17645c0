#pragma once

#include "Game/UI/BasePopup.h"
#include "Game/UI/PopupConfigs.h"

#include "Hostside/Text/Label.h"

namespace Tarrowby {

class OverlayMessageComponent;

struct UnderageSupportPopupConfig : PlainPopupConfig<CanvasViewType::AGE_GATE_UNDERAGE_SUPPORT_POPUP> {
    // Whether the player is too young for the help desk.
    bool Valid() const override;
    static void Describe(TypeDescription<UnderageSupportPopupConfig> type);
};

// Tells a child, who may not write to the help desk, at which address his parents find help.
class UnderageSupportPopup final : public BasePopup<UnderageSupportPopupConfig> {
public:
    void CopyToClipboard();

    static void Describe(TypeDescription<UnderageSupportPopup> type);

private:
    // The address, which is written in the popup's template.
    Ref<Label> url;
    Ref<OverlayMessageComponent> overlayMessage;
};

}
