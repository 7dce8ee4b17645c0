/*
 * Runs the popup that announces the boxes and the one that lists the odds of a box. The odds popup
 * takes the box from its config, hides the sections of rewards that the box cannot give, and turns
 * each payout table into rows of two cells. Rows are created as needed and kept, so a later setup
 * fills them again. A row hands each cell its reward and chance, or hides the cell.
 */
#include "Game/FomoBox/FomoBoxPopups.h"

#include "Game/FomoBox/FomoBoxService.h"

#include "Engine/Services/Logging/TypedLogger.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Hostside/Device/Platform.h"
#include "Hostside/Scene/Instantiate.h"
#include "Hostside/Scene/SceneObject.h"

namespace Tarrowby {

// --- The announcement ---

bool FomoBoxStartPopup::Setup() {
    vfxParticles->SetActive(true);
    // The announcement counts as seen as soon as it is set up, however the player leaves it.
    Norvex::ServiceRef<FomoBoxService>()->MarkStartPopupSeen();
    return true;
}

void FomoBoxStartPopup::Close() {
    vfxParticles->SetActive(false);
    BasePopup::Close();
}

void FomoBoxStartPopup::OnPlayButtonClicked() {
    // This popup begins to close before the next one is requested, so that the two do not compete
    // for the screen.
    Close();
    playLevelPopupComponent->RequestPlayLevelPopup();
}

// --- The odds ---

void FomoBoxOddsDisclosurePopup::OnCreated() {
    BasePopup::OnCreated();
    // The container is optional. Where it exists, the scroll bar is shown on the web platform
    // only.
    if (scrollBarContainer)
        scrollBarContainer->SetActive(Hostside::Platform::IsWeb);
}

bool FomoBoxOddsDisclosurePopup::Setup() {
    const FomoBox *box = Config().Box.get();
    // Everything below reads from the box, so setup stops before any section is touched.
    if (!box) {
        Norvex::Services::GetLogger<FomoBoxOddsDisclosurePopup>().Error("Odds Disclosure shown for null box");
        return false;
    }
    // Switches parts on as well as off, so that a section hidden for one box comes back for the
    // next.
    const auto show = [](const Section &section, bool isShown) {
        for (const Ref<SceneObject> &part : section)
            part->SetActive(isShown);
    };
    show(coinSectionObjects, box->MaxCoinCount > 0);
    show(boosterSectionObjects, box->MaxBoosterCount > 0);
    show(timedBoosterSectionObjects, box->MaxTimedBoosterMinutes() > 0);
    SetupProbabilitiesFromPayoutTable(*boosterContainer, boosterRows, box->BoosterPayoutTable);
    SetupProbabilitiesFromPayoutTable(*timedBoosterContainer, timedBoosterRows, box->TimedBoosterPayoutTable);
    return true;
}

void FomoBoxOddsDisclosurePopup::SetupProbabilitiesFromPayoutTable(Transform &container, Rows &rows,
                                                                   const FomoBox::Table &payoutTable) const {
    const auto odds = payoutTable.PayoutsWithPercentages();
    // Two payouts share a row, rounded up: 5 payouts need (5 + 1) / 2 = 3 rows. Rows are only ever
    // added, and the loop below hides those that a shorter table leaves over.
    while (rows.size() < (odds.size() + 1) / 2)
        rows.emplace_back(Instantiate(rowTemplate, &container));
    for (size_t row = 0; row < rows.size(); ++row) {
        const size_t left = row * 2, right = left + 1;
        rows[row]->Host()->SetActive(left < odds.size());
        if (left >= odds.size())
            continue;
        // An odd number of payouts leaves the last row half full. With 5, row 2 has left 4 and
        // right 5, which is past the end, so its right cell gets a null reward.
        const bool isFull = right < odds.size();
        rows[row]->SetupWithData(&odds[left].Payout, odds[left].Chance, isFull ? &odds[right].Payout : nullptr,
                                 isFull ? odds[right].Chance : 0);
    }
}

void FomoBoxOddsDisclosureProbabilityRow::SetupWithData(const Norvex::RewardModel *leftReward, double leftPercent,
                                                        const Norvex::RewardModel *rightReward,
                                                        double rightPercent) const {
    const auto fill = [](const FomoBoxOddsDisclosureProbability &cell, const Norvex::RewardModel *reward,
                         double percent) {
        // A reward without a key is treated like a missing one: its cell is hidden and keeps its
        // old content.
        const bool isShown = reward && !reward->Key.empty();
        cell.Host()->SetActive(isShown);
        if (!isShown)
            return;
        cell.SetReward(*reward);
        cell.SetPercentage(percent);
    };
    fill(*leftProbability, leftReward, leftPercent);
    fill(*rightProbability, rightReward, rightPercent);
}

void FomoBoxOddsDisclosureProbability::SetPercentage(double percentage) const {
    // The value is already a percentage and is not scaled here: 12.5 gives "12.5%".
    probabilityText->SetText(Format("{0:#.##}%", percentage));
}

// --- Descriptions ---

void FomoBoxStartPopup::Describe(TypeDescription<FomoBoxStartPopup> type) {
    type.Base<BasePopup>()
        .Fields<&FomoBoxStartPopup::vfxParticles, &FomoBoxStartPopup::playLevelPopupComponent>()
        .Methods<&FomoBoxStartPopup::OnPlayButtonClicked>();
}
// Adds no fields or methods to those of the base.
void FomoBoxInfoPopup::Describe(TypeDescription<FomoBoxInfoPopup> type) { type.Base<BasePopup>(); }
void FomoBoxOddsDisclosureProbability::Describe(TypeDescription<FomoBoxOddsDisclosureProbability> type) {
    type.Base<Component>()
        .Fields<&FomoBoxOddsDisclosureProbability::rewardView, &FomoBoxOddsDisclosureProbability::probabilityText>();
}
void FomoBoxOddsDisclosureProbabilityRow::Describe(TypeDescription<FomoBoxOddsDisclosureProbabilityRow> type) {
    using Self = FomoBoxOddsDisclosureProbabilityRow;
    type.Base<Component>().Fields<&Self::leftProbability, &Self::rightProbability>();
}
void FomoBoxOddsDisclosurePopup::Describe(TypeDescription<FomoBoxOddsDisclosurePopup> type) {
    using Self = FomoBoxOddsDisclosurePopup;
    // The lists of rows are not described, because SetupProbabilitiesFromPayoutTable fills them at
    // run time from rowTemplate.
    type.Base<BasePopup>()
        .Fields<&Self::boosterContainer, &Self::timedBoosterContainer, &Self::rowTemplate, &Self::scrollBarContainer,
                &Self::coinSectionObjects, &Self::boosterSectionObjects, &Self::timedBoosterSectionObjects>();
}
DESCRIBED_TYPE(FomoBoxStartPopup, "Tarrowby.FomoBoxStartPopup")
DESCRIBED_TYPE(FomoBoxInfoPopup, "Tarrowby.FomoBoxInfoPopup")
DESCRIBED_TYPE(FomoBoxOddsDisclosureProbability, "Tarrowby.FomoBoxOddsDisclosureProbability")
DESCRIBED_TYPE(FomoBoxOddsDisclosureProbabilityRow, "Tarrowby.FomoBoxOddsDisclosureProbabilityRow")
DESCRIBED_TYPE(FomoBoxOddsDisclosurePopup, "Tarrowby.FomoBoxOddsDisclosurePopup")

}
