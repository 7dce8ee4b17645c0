#pragma once

#include "Game/Rewards/RewardHolderView.h"
#include "Game/UI/Sprites/ImageExtensions.h"

#include "GemSdk/GemEvent.h"

namespace Tarrowby {

// The rewards of a chest, ready for a tooltip.
class RewardPreview final : public Target {
public:
    using Views = std::vector<RewardHolderView::ViewData>;

    RewardPreview();
    ~RewardPreview() override;

    // A black square stands for a missing picture.
    SpriteFuture GetItemRewardIcon(const std::string &itemId) const;
    // Calls back once all icons have been loaded. The views are in the order in which their icons came.
    void Load(const Kelvane::GemSdk::ItemMap &rewards, Delegate<void(const Views &views)> whenLoaded) const;

private:
    Owned<Texture2D> blackTexture;
    Owned<Sprite> blackSquare;
};

}
