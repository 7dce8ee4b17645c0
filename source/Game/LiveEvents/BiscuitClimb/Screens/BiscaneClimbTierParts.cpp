/*
 * Shows the current tier in the parts of the climb's screens: its chests, its progress object, its
 * effect and its place in the row. Each part reads the current tier from the climb when it is set
 * up and keeps no copy, so it must be set up again after the tier changes. The champions' climb is
 * handled apart from the regular tiers: it takes the last chests and the last clip, while the
 * progress objects and the row are hidden. The row also places and starts the effect.
 */
#include "Game/LiveEvents/BiscuitClimb/Screens/BiscaneClimbTierParts.h"

#include "Game/LiveEvents/BiscuitClimb/Screens/BiscaneClimbPopup.h"

#include "Engine/Services/Services.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"
#include "Hostside/Animation/ClipPlayer.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

using namespace Norvex;

static bool IsOfChampions(const IBiscaneClimbSubQuestModel &tier) {
    return tier.SubQuestModelType() == BiscaneClimbSubQuestType::Champion;
}

// --- The chests ---

void BiscaneClimbRewardPile::Show(const TierChests &chests, bool isShown) {
    for (const Ref<SceneObject> &chest : chests.ChestObjs)
        chest->SetActive(isShown);
}

void BiscaneClimbRewardPile::Setup(IBiscaneClimbQuestModel *const &climb) {
    const IBiscaneClimbSubQuestModel *tier = climb ? climb->TryGetCurrentSubQuestModel() : nullptr;
    // Returns before anything is hidden, so the chests stay as they were. The check for an empty
    // list also protects max_element below, whose result could not be dereferenced.
    if (!tier || tierChestsArray.empty())
        return;
    // Everything is hidden before anything is shown, so a chest that is listed under two tiers
    // still ends up visible.
    for (const TierChests &chests : tierChestsArray)
        Show(chests, false);
    // With the tier indices 0, 1, 2 and 3 the champions get the chests of 3, wherever that entry
    // stands in the list.
    if (IsOfChampions(*tier))
        return Show(*std::ranges::max_element(tierChestsArray, {}, &TierChests::TierIndex), true);
    for (const TierChests &chests : tierChestsArray)
        if (chests.TierIndex == tier->CurrentTierIndex())
            Show(chests, true);
}

void BiscaneClimbRewardPile::TierChests::Describe(TypeDescription<TierChests> type) {
    type.Fields<&TierChests::TierIndex, &TierChests::ChestObjs>();
}
void BiscaneClimbRewardPile::Describe(TypeDescription<BiscaneClimbRewardPile> type) {
    type.Base<AbstractBindableComponent>().Fields<&BiscaneClimbRewardPile::tierChestsArray>();
}
DESCRIBED_TYPE(BiscaneClimbRewardPile, "Tarrowby.BiscaneClimbRewardPile")

// --- The tiers ---

void BiscaneClimbTierProgress::Initialize(const IBiscaneClimbQuestModel &climb) {
    const IBiscaneClimbSubQuestModel *tier = climb.TryGetCurrentSubQuestModel();
    if (!tier)
        return;
    // At most one object is active, and none during the champions' climb.
    for (size_t i = 0; i < tierGO.size(); ++i)
        tierGO[i]->SetActive(!IsOfChampions(*tier) && int32_t(i) == tier->CurrentTierIndex());
}

void BiscaneClimbTierProgress::Describe(TypeDescription<BiscaneClimbTierProgress> type) {
    type.Base<Component>().Fields<&BiscaneClimbTierProgress::tierGO>();
}
DESCRIBED_TYPE(BiscaneClimbTierProgress, "Tarrowby.BiscaneClimbTierProgress")

void BiscaneClimbVfxTierSelect::Cleanup() {
    tierAnim->Stop();
    tierAnim->Host()->SetActive(false);
}

void BiscaneClimbVfxTierSelect::Initialize(const IBiscaneClimbQuestModel &climb) {
    // Clears the effect of an earlier tier first, so that the early returns below leave none
    // running.
    Cleanup();
    const IBiscaneClimbSubQuestModel *tier = climb.TryGetCurrentSubQuestModel();
    if (!tier)
        return;
    if (xTierObj)
        xTierObj->SetActive(showXTierObj);
    if (showXTierObj) {
        redXObj->SetActive(tier->CurrentModelTaskState() == EventTaskState::Locked);
        xTierLabel->SetText(Services::Translation()->Translate(xTierOverrideKey));
    }
    // Without clips this is -1, and the range check below then rejects any index.
    const auto last = int32_t(tierAnimation.size()) - 1;
    // With three clips the champions' climb plays clip 2 and tier 1 plays clip 1, while a tier 3
    // would show no effect.
    const int32_t index = IsOfChampions(*tier) ? last : tier->CurrentTierIndex();
    if (index < 0 || index > last)
        return;
    // Cleanup has switched the host off, so it must be active again before the clip plays.
    tierAnim->Host()->SetActive(true);
    PlayClimbClip(tierAnim, tierAnimation[size_t(index)]);
}

void BiscaneClimbVfxTierSelect::Describe(TypeDescription<BiscaneClimbVfxTierSelect> type) {
    using Self = BiscaneClimbVfxTierSelect;
    type.Base<Component>()
        .Fields<&Self::tierAnim, &Self::tierAnimation, &Self::showXTierObj, &Self::xTierObj, &Self::redXObj,
                &Self::xTierLabel, &Self::xTierOverrideKey>();
}
DESCRIBED_TYPE(BiscaneClimbVfxTierSelect, "Tarrowby.BiscaneClimbVfxTierSelect")

void BiscaneClimbTiersRow::Setup(IBiscaneClimbQuestModel *const &climb) {
    const IBiscaneClimbSubQuestModel *tier = climb ? climb->TryGetCurrentSubQuestModel() : nullptr;
    if (!tier)
        return;
    // The row is made transparent and not switched off, so the steps below still run for it.
    canvasGroup->SetAlpha(IsOfChampions(*tier) ? 0 : 1);
    for (size_t i = 0; i < tierBgObjs.size(); ++i) {
        // With a last tier index of 2 and four backgrounds, the first three are shown and the
        // fourth is hidden.
        tierBgObjs[i]->SetActive(int32_t(i) <= tier->LastTierIndex());
        if (int32_t(i) != tier->CurrentTierIndex())
            continue;
        // The one effect is shared by all tiers and moved onto the current one. If no background
        // has the current index, it is neither moved nor started.
        biscaneClimbVfxTierSelect->GetTransform()->SetPosition(tierBgObjs[i]->GetTransform()->Position());
        biscaneClimbVfxTierSelect->Initialize(*climb);
    }
}

void BiscaneClimbTiersRow::Describe(TypeDescription<BiscaneClimbTiersRow> type) {
    using Self = BiscaneClimbTiersRow;
    type.Base<AbstractBindableComponent>()
        .Fields<&Self::tierBgObjs, &Self::biscaneClimbVfxTierSelect, &Self::canvasGroup>();
}
DESCRIBED_TYPE(BiscaneClimbTiersRow, "Tarrowby.BiscaneClimbTiersRow")

}
