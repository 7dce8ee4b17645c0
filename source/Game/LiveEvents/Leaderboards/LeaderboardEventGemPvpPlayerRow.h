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

// How a place is shown, in the rows and in the final result.
class LeaderboardEventGemPvpPlace {
public:
    // The first three have a picture in place of the number.
    void Show(int32_t place) const;
    static void Describe(TypeDescription<LeaderboardEventGemPvpPlace> type);

private:
    Ref<Label> rankText;
    Ref<Image> rankImage;
    // By the place. The first one is for all from the fourth on, and may be none.
    std::vector<Ref<Sprite>> rankSprites;
};

// The chest for a place: those of the first three have their own.
int32_t ContainerOrdinalOf(const LeaderboardEventGemPvpRewardWrapper &reward, int32_t place);

struct LeaderboardEventGemPvpPlayerRowScrollObjectData final : ScrollObjectData {
    LeaderboardEventGemPvpPlayerRowScrollObjectData(const LeaderboardEventGemPvpModel &model,
                                                    BasicGemPvpUserWrapper wrapper, GenericRewardTooltip *rewardTooltip)
        : ScrollObjectData(ScrollObjectTypeEnum::LeaderboardEventGemPvpPlayerRow), Model(&model),
          Wrapper(std::move(wrapper)), RewardTooltip(rewardTooltip) {}

    Ref<const LeaderboardEventGemPvpModel> Model;
    BasicGemPvpUserWrapper Wrapper;
    // That of the popup, since the list would cut off one of the row's own.
    Ref<GenericRewardTooltip> RewardTooltip;
};

// A member of the group: his place, face, points, and the chest that the place brings.
class LeaderboardEventGemPvpPlayerRowScrollObject final : public ScrollObjectV2 {
public:
    // Data of another kind is ignored.
    void SetupWithData(const ListItem &item, int itemIndex, bool asDummy) override;
    void ResetOnGettingPooled() override;
    // What is in the chest. Designers wire it to a button.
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
