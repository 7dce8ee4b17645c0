#pragma once

#include "Game/UI/BasePopup.h"
#include "Game/UI/LivesAreFullPopupConfig.h"

namespace Tarrowby {

// Tells the player that no further heart fits. Sends LivesFullPopupClosedEvent when it closes.
class LivesFullPopup final : public BasePopup<LivesAreFullPopupConfig> {
public:
    void Close() override;

    static void Describe(TypeDescription<LivesFullPopup> type);
};

}
