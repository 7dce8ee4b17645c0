/*
 * Runs three popups about the champions' climb: an advert with a countdown, and the notices that
 * the gate stays locked or opens. Each Setup begins with the base's Setup, which must succeed
 * before the climb is used, and returns false if a tier it needs is missing. The advert also
 * follows SecondTicker from Setup until Close. The two notices mark the champions' flow as seen,
 * but only once those checks have passed.
 */
#include "Game/LiveEvents/BiscuitClimb/Screens/BiscaneClimbChampionPopups.h"

#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/SecondTicker.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Engine/Utilities/DateTimeUtil.h"
#include "Foundation/Describe.h"
#include "Hostside/Animation/ClipPlayer.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

using namespace Norvex;

// --- Advertising the climb ---

bool BiscaneClimbChampionAdPopup::Setup() {
    if (!BiscaneClimbPopup::Setup())
        return false;
    // Held until Close, as the start date and the countdown read it.
    championBiscaneClimbSubQuestModel = climb->TryGetSubQuestModelOfType(BiscaneClimbSubQuestType::Champion);
    if (!championBiscaneClimbSubQuestModel)
        return false;
    ShowClimbRewards(rewardItems, championBiscaneClimbSubQuestModel->GetCurrentTaskRewards());
    SetupParts();
    ShowStartDate();
    // Comes after the checks that may return false, so a failed Setup leaves no ticker running.
    // The direct call below fills the countdown at once rather than at the first tick.
    SecondTicker::Follow({this, &BiscaneClimbChampionAdPopup::HandleOnSecond});
    HandleOnSecond();
    ShowKeys();
    if (Popin && Popin->DefaultClip())
        Popin->Play();
    return true;
}

void BiscaneClimbChampionAdPopup::ShowStartDate() {
    const auto texts = Services::Translation();
    const IBiscaneClimbSubQuestModel &champion = *championBiscaneClimbSubQuestModel;
    // A start time below 1 ms counts as unset: it is logged, and the same text key is used without
    // a date.
    if (champion.StartTimeMs() >= 1)
        return customStickerStartsOnLabel->SetText(
            texts->Translate("bclimb_dateContext", ChampionClimbStartDate(champion)));
    Services::GetLogger<BiscaneClimbChampionAdPopup>().Error(
        "BiscaneClimbChampionAdPopup champion StartTimeMs is {0}, displaying fallback!", champion.StartTimeMs());
    customStickerStartsOnLabel->SetText(texts->Translate("bclimb_dateContext"));
}

void BiscaneClimbChampionAdPopup::ShowKeys() {
    const auto texts = Services::Translation();
    const int32_t needed = climb->CurrencyRequirement();
    // The lock and the number together pick the text: with 1 key needed and the tier still locked,
    // it is bclimb_ADtier4GKnoSingle. Only the locked texts get the number as an argument.
    if (climb->ChampionTierCurrencyUnlocked())
        keysToGoLabel->SetText(texts->Translate(needed == 1 ? "bclimb_ADtier4GKSingle" : "bclimb_ADtier4GK"));
    else
        keysToGoLabel->SetText(
            texts->Translate(needed == 1 ? "bclimb_ADtier4GKnoSingle" : "bclimb_ADtier4GKno", needed));
}

void BiscaneClimbChampionAdPopup::HandleOnSecond() {
    if (championBiscaneClimbSubQuestModel)
        timeToGoLabel->SetText(ChampionClimbCountdown(championBiscaneClimbSubQuestModel->StartTimeMs() -
                                                      DateTimeUtil::GetUnixTimeInMilliseconds()));
}

void BiscaneClimbChampionAdPopup::Close() {
    BiscaneClimbPopup::Close();
    // Must name the same object and method as the call to Follow, or the ticker would go on
    // calling this popup after it has closed.
    SecondTicker::Leave({this, &BiscaneClimbChampionAdPopup::HandleOnSecond});
    championBiscaneClimbSubQuestModel = nullptr;
}

void BiscaneClimbChampionAdPopup::Describe(TypeDescription<BiscaneClimbChampionAdPopup> type) {
    using Self = BiscaneClimbChampionAdPopup;
    type.Base<BiscaneClimbPopup>()
        .Fields<&Self::rewardItems, &Self::customStickerStartsOnLabel, &Self::timeToGoLabel, &Self::keysToGoLabel,
                &Self::Popin>();
}
DESCRIBED_TYPE(BiscaneClimbChampionAdPopup, "Tarrowby.BiscaneClimbChampionAdPopup")

// --- The gate stays locked ---

bool BiscaneClimbChampionLockedPopup::Setup() {
    if (!BiscaneClimbPopup::Setup() || !tier)
        return false;
    climb->SetSeenChampionPopupFlow();
    ruloAnimation->Play();
    bodyTextLabel->SetText(Services::Translation()->Translate(climb->CurrencyRequirement() == 1 ? "bclimb_gkbEndSingle"
                                                                                                : "bclimb_gkbEnd"));
    // Tiers count from 0, so this is the second background, whatever tier the player is in.
    biscaneClimbBackgroundSet->SetupAsTier(1);
    SetupParts();
    return true;
}

void BiscaneClimbChampionLockedPopup::Describe(TypeDescription<BiscaneClimbChampionLockedPopup> type) {
    using Self = BiscaneClimbChampionLockedPopup;
    type.Base<BiscaneClimbPopup>()
        .Fields<&Self::bodyTextLabel, &Self::ruloAnimation, &Self::biscaneClimbBackgroundSet>();
}
DESCRIBED_TYPE(BiscaneClimbChampionLockedPopup, "Tarrowby.BiscaneClimbChampionLockedPopup")

// --- The gate opens ---

bool BiscaneClimbChampionUnlockedPopup::Setup() {
    if (!BiscaneClimbPopup::Setup() || !tier)
        return false;
    SetupParts();
    climb->SetSeenChampionPopupFlow();
    return true;
}

void BiscaneClimbChampionUnlockedPopup::OnShowComplete() {
    BiscaneClimbPopup::OnShowComplete();
    // Plays only once the popup has been shown, so that the player sees the gate open from the
    // start.
    PlayClimbClip(gateAnimation, gateClip);
}

void BiscaneClimbChampionUnlockedPopup::Describe(TypeDescription<BiscaneClimbChampionUnlockedPopup> type) {
    using Self = BiscaneClimbChampionUnlockedPopup;
    type.Base<BiscaneClimbPopup>().Fields<&Self::gateAnimation, &Self::gateClip>();
}
DESCRIBED_TYPE(BiscaneClimbChampionUnlockedPopup, "Tarrowby.BiscaneClimbChampionUnlockedPopup")

}
