#pragma once

#include "Engine/Rewards/RewardModel.h"
#include "Game/UI/Sprites/ImageExtensions.h"

namespace Hostside {
class Label;
}

// Rewards as plain icons with their amounts, in rows.
namespace Tarrowby {

class GenericReward final : public Component {
public:
    // Shows the reward. The object is active only if the reward has an icon.
    void Bind(const Norvex::RewardModel &reward);
    // Shows the sprite as icon. Null leaves the icon that is there.
    void SetIconSprite(Sprite *sprite);
    // Colours the icon and the text.
    void SetColor(const Color &color);
    void SetTextColor(const Color &color);

    static void Describe(TypeDescription<GenericReward> type);

private:
    Ref<Image> rewardImage;
    Ref<Label> rewardText;

    LatestSprite icon;
};

// Shows as many rewards as there are slots.
class GenericRewardGroupBinder final : public Component {
public:
    void Bind(const std::vector<Norvex::RewardModel> &rewards);
    void SetTextColor(const Color &color);

    static void Describe(TypeDescription<GenericRewardGroupBinder> type);

private:
    std::vector<Ref<GenericReward>> rewardUI;
};

// A row appears as soon as the rows before it are full.
class GenericRewardMultiRowLayoutBinder final : public Component {
public:
    void Bind(const std::vector<Norvex::RewardModel> &rewards);

    static void Describe(TypeDescription<GenericRewardMultiRowLayoutBinder> type);

private:
    Ref<GenericRewardGroupBinder> rewardUI;
    std::vector<Ref<Transform>> rows;
    int32_t rewardsPerRow = 3;
};

}
