#pragma once

#include "Game/UI/PopupConfigs.h"

#include "Hostside/Scene/Component.h"

namespace Tarrowby {

using CCPAPopupConfig = PlainPopupConfig<CanvasViewType::CCPA>;

// Opens the popup in which a player opts out of the sharing of his data.
class CcpaButton final : public Component {
public:
    void OnClicked();

    static void Describe(TypeDescription<CcpaButton> type);
};

}
