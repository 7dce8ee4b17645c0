/*
 * Shows the whole ladder of a streak in one popup. Initialize starts the countdown, Display fills
 * the shells and starts the water and its sounds, and DispatchPopupDisplayedEvent opens the
 * shells. Close ends all of this and empties the shells. The time needs a SurfStreakQuestModel,
 * whereas the rewards accept any IWinStreakEventModel.
 */
#include "Game/EventKit/Popups/EventPopup.h"
#include "Game/LiveEvents/SyrupSurf/SurfStreakViews.h"
#include "Game/LiveEvents/WinStreak/WinStreakPopupConfigs.h"
#include "Game/LiveEvents/WinStreak/WinStreakQuestModels.h"
#include "Game/Map/Scenery/AmbientSounds.h"

#include "Engine/Services/SecondTicker.h"
#include "Foundation/Describe.h"
#include "Hostside/Animation/Animator.h"
#include "Hostside/Scene/SceneObject.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

using namespace Norvex;

// The ladder of a streak as a row of shells. Each shell opens to show the boosters of its tier.
class SurfStreakPopup final : public BaseEventPopup<WinStreakPopupConfig> {
    using Self = SurfStreakPopup;

public:
    void Display() override;
    void Close() override;

    static void Describe(TypeDescription<Self> type);

protected:
    void Initialize() override;
    void DispatchPopupDisplayedEvent() override;

private:
    void SetTimeLeft() {
        const auto *surf = dynamic_cast<const SurfStreakQuestModel *>(Model());
        timeLeft->SetText(surf ? surf->GetTimeRemainingFormattedString() : "0s");
    }
    void SetupRewardComponents();
    void LetWaterIn() {
        // Close hides the mascot, so it has to be shown again before its trigger is set.
        mascotAnimator->Host()->SetActive(true);
        mascotAnimator->SetTrigger("Trigger_WaterIn");
    }

    Ref<Label> timeLeft;
    // One for each tier, from the first tier on.
    std::vector<Ref<SurfStreakV2RewardBoostersComponent>> rewardComponents;
    Ref<PlayRandomSound> randomSounds;
    Ref<FadeSound> waterLoop;
    Ref<Animator> mascotAnimator;
};

void SurfStreakPopup::Initialize() {
    SetTimeLeft();
    // The ticker calls back into this popup until Close leaves it, so the two calls must stay
    // paired.
    SecondTicker::Follow({this, &Self::SetTimeLeft});
}

void SurfStreakPopup::Display() {
    // The sounds start only if the water's object is active in the scene; Close makes the same
    // check before it stops them.
    if (waterLoop->Host()->IsActiveInHierarchy()) {
        waterLoop->FadeInAudio();
        randomSounds->StartRandomSounds();
    }
    SetupRewardComponents();
    LetWaterIn();
    BasePopup::Display();
}

void SurfStreakPopup::SetupRewardComponents() {
    const auto *streak = dynamic_cast<const IWinStreakEventModel *>(Model());
    // Tiers count from 1 and shells from 0: shell 0 gets the first sprites and the boosters of
    // tier 1. Without a streak the shells get sprites but no boosters.
    for (int32_t i = 0; i < std::ssize(rewardComponents); ++i) {
        std::vector<std::string> boosters;
        if (streak)
            boosters = streak->GetBoostersForTier(i + 1);
        std::erase(boosters, "");
        rewardComponents[size_t(i)]->SetShellSpriteTierIndex(i);
        rewardComponents[size_t(i)]->SetupRewards(boosters);
    }
    // Only the shell of the current tier is checked: tier 3 marks shell 2. Tier 0, or a tier
    // beyond the last shell, marks none.
    const int32_t tier = streak ? streak->CurrentTier() : 0;
    if (tier >= 1 && tier <= std::ssize(rewardComponents))
        rewardComponents[size_t(tier - 1)]->SetCheckMark(true);
}

void SurfStreakPopup::DispatchPopupDisplayedEvent() {
    for (const auto &shell : rewardComponents) {
        shell->SetAnimationSpeed(1.5f);
        shell->PlayOpenShellAnimation();
    }
    LetWaterIn();
    BasePopup::DispatchPopupDisplayedEvent();
}

void SurfStreakPopup::Close() {
    SecondTicker::Leave({this, &Self::SetTimeLeft});
    // Also hides the check mark and the boosters, so that none remain if the shells are filled
    // again.
    for (const auto &shell : rewardComponents)
        shell->Reset();
    mascotAnimator->Host()->SetActive(false);
    if (waterLoop->Host()->IsActiveInHierarchy()) {
        waterLoop->FadeOutAudio();
        randomSounds->StopRandomSounds();
    }
    BasePopup::Close();
}

void SurfStreakPopup::Describe(TypeDescription<Self> type) {
    type.Base<BaseEventPopup<WinStreakPopupConfig>>()
        .Fields<&Self::timeLeft, &Self::rewardComponents, &Self::randomSounds, &Self::waterLoop,
                &Self::mascotAnimator>();
}
DESCRIBED_TYPE(SurfStreakPopup, "Tarrowby.SurfStreakPopup")

}
