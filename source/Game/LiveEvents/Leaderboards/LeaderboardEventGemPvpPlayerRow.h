#pragma once

#include "Game/LiveEvents/Leaderboards/BasicGemPvpLeaderboardComponent.h"
#include "Game/Rewards/RewardContainers.h"
#include "Game/UI/Lists/ScrollObject.h"

#include "Engine/Rewards/RewardModel.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

class GenericRewardTooltip;
class LeaderboardEventGemPvpModel;
class PlayerIconComponent;
class PlayerNameComponent;
struct LeaderboardEventGemPvpRewardWrapper;

// Shows a rank, in the rows and in the final result.
class LeaderboardEventGemPvpPlace {
public:
    // The first three ranks have a picture in place of the number.
    void Show(int32_t place) const;
    static void Describe(TypeDescription<LeaderboardEventGemPvpPlace> type);

private:
    Ref<Label> rankText;
    Ref<Image> rankImage;
    // Indexed by the rank. Index 0 is for all ranks from the fourth on, and may be null.
    std::vector<Ref<Sprite>> rankSprites;
};

// Returns which chest to show for a rank: 1 to 3 for the first three ranks if they have a reward of their own, else 0.
int32_t ContainerOrdinalOf(const LeaderboardEventGemPvpRewardWrapper &reward, int32_t place);

struct LeaderboardEventGemPvpPlayerRowScrollObjectData final : ScrollObjectData {
    LeaderboardEventGemPvpPlayerRowScrollObjectData(const LeaderboardEventGemPvpModel &model,
                                                    BasicGemPvpUserWrapper wrapper, GenericRewardTooltip *rewardTooltip)
        : ScrollObjectData(ScrollObjectTypeEnum::LeaderboardEventGemPvpPlayerRow), Model(&model),
          Wrapper(std::move(wrapper)), RewardTooltip(rewardTooltip) {}

    Ref<const LeaderboardEventGemPvpModel> Model;
    BasicGemPvpUserWrapper Wrapper;
    // The popup's tooltip. A tooltip inside the row would be cut off at the edge of the list.
    Ref<GenericRewardTooltip> RewardTooltip;
};

// A member of the group: his rank, face, points, and the chest that the rank earns.
class LeaderboardEventGemPvpPlayerRowScrollObject final : public ScrollObjectV2 {
public:
    // Ignores any item that isn't a LeaderboardEventGemPvpPlayerRowScrollObjectData.
    void SetupWithData(const ListItem &item, int itemIndex, bool asDummy) override;
    void ResetOnGettingPooled() override;
    // Shows what is in the chest. Designers wire this to a button.
    void OnGiftBoxSpriteButton() const;

    static void Describe(TypeDescription<LeaderboardEventGemPvpPlayerRowScrollObject> type);

private:
    void ShowPlayer(const std::string &playerId) const;
    void ShowReward(const LeaderboardEventGemPvpModel &model, int32_t place);

    Ref<PlayerIconComponent> playerIcon;
    Ref<PlayerNameComponent> playerName;
    Ref<Label> playerNameLabel;
    Color localPlayerNameColor, defaultPlayerNameColor;
    Ref<Image> localBgImage;
    LeaderboardEventGemPvpPlace rank;
    Ref<Label> scoreText;
    Ref<Image> progressImage;
    Ref<Image> giftBoxImage;
    Ref<RectTransform> rewardToolTipTarget;
    Ref<RewardContainerProvider> rewardContainerProvider;

    Norvex::RewardModels potentialRewardModelsForRank;
};

}
