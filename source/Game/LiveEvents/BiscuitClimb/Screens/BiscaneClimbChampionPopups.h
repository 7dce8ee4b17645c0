#pragma once

#include "Game/LiveEvents/BiscuitClimb/Screens/BiscaneClimbBackgroundSet.h"
#include "Game/LiveEvents/BiscuitClimb/Screens/BiscaneClimbPopup.h"

namespace Tarrowby {

// Advertises the champions' climb: when it begins, what it pays, and how many golden keys it needs.
class BiscaneClimbChampionAdPopup final : public BiscaneClimbPopup<BiscaneClimbChampionAdPopupConfig> {
public:
    void Close() override;

    static void Describe(TypeDescription<BiscaneClimbChampionAdPopup> type);

protected:
    bool Setup() override;

private:
    void ShowStartDate();
    void ShowKeys();
    void HandleOnSecond();

    std::vector<Ref<RewardItem>> rewardItems;
    Ref<Label> customStickerStartsOnLabel;
    Ref<Label> timeToGoLabel;
    Ref<Label> keysToGoLabel;
    Ref<ClipPlayer> Popin;

    Ref<IBiscaneClimbSubQuestModel> championBiscaneClimbSubQuestModel;
};

// Tells the player that he has too few golden keys for the champions' climb.
class BiscaneClimbChampionLockedPopup final : public BiscaneClimbPopup<BiscaneClimbChampionLockedPopupConfig> {
public:
    static void Describe(TypeDescription<BiscaneClimbChampionLockedPopup> type);

protected:
    bool Setup() override;

private:
    Ref<Label> bodyTextLabel;
    Ref<ClipPlayer> ruloAnimation;
    Ref<BiscaneClimbBackgroundSet> biscaneClimbBackgroundSet;
};

// Shows how the player's golden keys open the gate to the champions' climb.
class BiscaneClimbChampionUnlockedPopup final : public BiscaneClimbPopup<BiscaneClimbChampionUnlockedPopupConfig> {
public:
    void OnShowComplete() override;

    static void Describe(TypeDescription<BiscaneClimbChampionUnlockedPopup> type);

protected:
    bool Setup() override;

private:
    Ref<ClipPlayer> gateAnimation;
    Ref<AnimationClip> gateClip;
};

}
