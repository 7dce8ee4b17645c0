/*
 * Plays a card that steps through the rewards and then closes its popup. Setup fills both the
 * landscape and the portrait card, since either may be the active one. Once the popup is fully
 * shown, PlayCard runs the active card's animation to its end. RoutineInstance is set only while
 * that animation is pending or running, and turning the screen or hiding the popup stops it.
 */
#include "Game/Pets/Costumes/PetsCostumeRewardPopup.h"

#include "Game/Pets/Costumes/CardClips.h"
#include "Game/Pets/Costumes/CostumeLookup.h"

#include "Engine/Rewards/RewardFlowData.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

// --- The card ---

void PetsCostumeCard::Init(const RewardList &shown) {
    rewards.clear();
    rewardIndex = 0;
    for (const auto &entry : shown) {
        // Empty entries are dropped. If none remain, the card only moves in and then ends.
        if (entry->Reward)
            rewards.push_back(entry->Reward);
    }
    ShowReward();
    CardClips::ShowStart(*m_CardAnimation, m_CardMoveInClip.Get());
    Host()->SetActive(true);
}

void PetsCostumeCard::ShowReward() {
    // Past the last reward the card keeps what it showed before.
    if (rewardIndex >= rewards.size())
        return;
    const RewardModel &reward = *rewards[rewardIndex];
    amount->SetText(CostumeLookup::AmountOf(reward));
    title->SetKey(CostumeLookup::WearableOf(reward) ? "costume_new_title" : "costume_owned_title");
    costumeSprite.Load(m_CostumeImage.Get(), CostumeLookup::PictureOf(reward));
}

Routine PetsCostumeCard::AwardCostumesRoutine() {
    Host()->SetActive(true);
    co_await CardClips::PlayToEnd(m_CardAnimation, m_CardMoveInClip);
    // With two rewards, Init shows the first. The first pass plays the level clip and then shows
    // the second; the second pass raises the index to 2, where ShowReward changes nothing and the
    // loop ends.
    while (rewardIndex < rewards.size()) {
        co_await CardClips::PlayToEnd(m_CardAnimation, m_CardLevelClip);
        ++rewardIndex;
        ShowReward();
        co_await WaitForSeconds(delayBetweenAnims);
    }
    Host()->SetActive(false);
}

void PetsCostumeCard::Describe(TypeDescription<PetsCostumeCard> type) {
    using Self = PetsCostumeCard;
    type.Base<CanvasView>()
        .Fields<&Self::m_CardAnimation, &Self::m_CardMoveInClip, &Self::m_CardMoveOutClip, &Self::m_CardLevelClip,
                &Self::m_CostumeImage, &Self::title, &Self::amount, &Self::delayBetweenAnims>();
}
DESCRIBED_TYPE(PetsCostumeCard, "Tarrowby.PetsCostumeCard")

// --- The popup ---

bool PetsCostumeRewardPopup::HasRewards() const {
    if (!Config().Rewards().empty())
        return true;
    Services::GetLogger<PetsCostumeRewardPopup>().Error("RewardFlowData is null for quest id {0}", Config().ID);
    return false;
}

bool PetsCostumeRewardPopup::Setup() {
    if (!HasRewards())
        return false;
    LandscapeCanvas().Init(Config().Rewards());
    PortraitCanvas().Init(Config().Rewards());
    return true;
}

void PetsCostumeRewardPopup::Display() {
    if (HasRewards())
        AutoRotatingPopup::Display();
    else
        ForceClose();
}

void PetsCostumeRewardPopup::OnShowComplete() {
    AutoRotatingPopup::OnShowComplete();
    const Routine routine = PlayCard();
    // Stored before the start, so that this line can't overwrite the null that PlayCard writes
    // when it finishes.
    RoutineInstance = routine;
    StartRoutine(routine);
}

void PetsCostumeRewardPopup::OnHideComplete() {
    // After a normal end the routine is already null here.
    std::exchange(RoutineInstance, nullptr).Stop();
    AutoRotatingPopup::OnHideComplete();
}

Routine PetsCostumeRewardPopup::PlayCard() {
    co_await ActiveCanvas().AwardCostumesRoutine();
    // Cleared before closing, so that OnHideComplete doesn't stop the very routine that is closing
    // the popup.
    RoutineInstance = nullptr;
    Close();
}

void PetsCostumeRewardPopup::OnScreenOrientationChange(ScreenOrientationChangeEvent &event) {
    // The animation belongs to the card that was active when it began, so a turn ends it instead
    // of moving it to the other card.
    if (RoutineInstance) {
        std::exchange(RoutineInstance, nullptr).Stop();
        Close();
    }
    AutoRotatingPopup::OnScreenOrientationChange(event);
}

void PetsCostumeRewardPopup::Describe(TypeDescription<PetsCostumeRewardPopup> type) { type.Base<AutoRotatingPopup>(); }
DESCRIBED_TYPE(PetsCostumeRewardPopup, "Tarrowby.PetsCostumeRewardPopup")

}
