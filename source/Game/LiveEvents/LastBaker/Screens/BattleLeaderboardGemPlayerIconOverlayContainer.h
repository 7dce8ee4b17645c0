#pragma once

#include "Game/LiveEvents/LastBaker/Screens/BattleLeaderboardGemPerspectiveScroll.h"

namespace Tarrowby {

// Two more copies of the player's own icon, at the upper and the lower edge of the view. One of them shows where he is
// while his own icon is out of sight.
class BattleLeaderboardGemPlayerIconOverlayContainer final : public Component {
public:
    void Initialize(IBattleLeaderboardGemModel &model);
    void Cleanup();
    void HidePlayerIconsImmediate() const;

    static void Describe(TypeDescription<BattleLeaderboardGemPlayerIconOverlayContainer> type);

private:
    using IconState = BattleLeaderboardGemLocalPlayerIconState;

    void OnLocalPlayerIconUpdated(IconState state);

    Ref<BattleLeaderboardGemPlayerIconController> topPlayerIconController, bottomPlayerIconController;
    Ref<BattleLeaderboardGemPerspectiveScroll> perspectiveScroll;

    Ref<IBattleLeaderboardGemModel> battleLeaderboardGemModel;
    IconState cachedPlayerIconState = IconState::Unknown;
};

}
