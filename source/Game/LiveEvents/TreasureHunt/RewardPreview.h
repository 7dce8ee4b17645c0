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

    // A black square stands for a picture that there isn't.
    SpriteFuture GetItemRewardIcon(const std::string &itemId) const;
    // Calls back once all icons have come, in the order in which they did.
    void Load(const Kelvane::GemSdk::ItemMap &rewards, Delegate<void(const Views &views)> whenLoaded) const;

private:
    Owned<Texture2D> blackTexture;
    Owned<Sprite> blackSquare;
};

}
