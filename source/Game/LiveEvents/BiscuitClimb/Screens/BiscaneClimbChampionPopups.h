#pragma once

#include "Game/LiveEvents/BiscuitClimb/Screens/BiscaneClimbBackgroundSet.h"
#include "Game/LiveEvents/BiscuitClimb/Screens/BiscaneClimbPopup.h"

namespace Tarrowby {

// When the champions climb, for what, and how many golden keys that needs.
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

// The player's keys were too few.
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

// They open the gate.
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
