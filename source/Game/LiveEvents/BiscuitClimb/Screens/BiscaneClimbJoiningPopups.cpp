/*
 * Runs the three popups around joining a tier: the invitation, the list of rivals and the rules.
 * Each fills itself in Setup, after the base class has done its part. The invitation redraws on
 * task state events and refreshes its countdown through SecondTicker. Joining passes from OptIn
 * through a connection check to the tier's own OptIn, and ends in OnOptInComplete, which adds the
 * next flow before it closes the popup. Close and OnHideComplete undo what the opening started.
 */
#include "Game/LiveEvents/BiscuitClimb/Screens/BiscaneClimbJoiningPopups.h"

#include "Game/EventKit/Tasks/EventTaskSequencer.h"
#include "Game/LiveEvents/BiscuitClimb/BiscaneClimbUiFlows.h"
#include "Game/UI/Tooltips/Tooltips.h"

#include "Engine/Services/Connection/IConnectionService.h"
#include "Engine/Services/SecondTicker.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Hostside/Animation/Animator.h"
#include "Hostside/Canvas/Selectable.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

using namespace Norvex;
using enum EventTaskState;

static bool IsChampionTier(const IBiscaneClimbSubQuestModel &tier) {
    return tier.SubQuestModelType() == BiscaneClimbSubQuestType::Champion;
}

// --- The invitation ---

bool BiscaneClimbStartPopup::Setup() {
    // A missing tier doesn't stop this popup from opening: UpdateView then returns early, and a
    // tap on the button reports BC_0.
    if (!BiscaneClimbPopup::Setup())
        return false;
    handlers.Add<EventTaskSequencerStateChangeEvent>(this, &BiscaneClimbStartPopup::OnTaskStateChanged);
    UpdateView();
    return true;
}

void BiscaneClimbStartPopup::OnTaskStateChanged(const EventTaskSequencerStateChangeEvent &) {
    // Fetches the tier anew, so the check below looks at the current tier and not at the one from
    // the last redraw.
    UpdateView();
    // Invalid means that the player can't join now, for example because he lacks keys for the champions' climb.
    if (tier && tier->CurrentModelTaskState() == Invalid)
        Close();
}

// Redraws everything, both on opening and after a state change. Each object is therefore set for
// both outcomes and not just switched on.
void BiscaneClimbStartPopup::UpdateView() {
    tier = climb ? climb->TryGetCurrentSubQuestModel() : nullptr;
    if (!tier)
        return;
    optInButton->SetInteractable(true);
    const bool isChampion = IsChampionTier(*tier);
    const bool isLocked = tier->CurrentModelTaskState() == Locked;
    tiersParentObj->SetActive(!isChampion);
    championParentObj->SetActive(isChampion);
    limitedStickerObj->SetActive(isChampion);
    championGateObj->SetActive(climb->GoldenKeysEnabled());
    PlayClimbClip(isChampion ? tier4Animation : tier3Animation, isChampion ? biscanesBouncing4 : biscanesBouncing3);
    lockedBackgroundObj->SetActive(isLocked);
    unlockedBackgroundObj->SetActive(!isLocked);
    chefAnimator->SetEnabled(!isLocked);
    SetupParts();
    titleLabel->SetText(Services::Translation()->Translate(tier->GetTitleKey()));
    simpleErrorTooltip->HideInstant();
    SecondTicker::Follow({this, &BiscaneClimbStartPopup::UpdateTimerText});
    // Fills the countdown at once, so that it doesn't show old text until the next tick.
    UpdateTimerText();
}

void BiscaneClimbStartPopup::UpdateTimerText() {
    if (!tier)
        return;
    const auto texts = Services::Translation();
    const EventTaskState state = tier->CurrentModelTaskState();
    bannerTimerObj->SetActive(state != Locked);
    lockedTimerObj->SetActive(state == Locked);
    // Stays 0 in states other than NotStarted and Locked, which have no countdown here.
    int64_t left = 0;
    if (state == NotStarted) {
        left = RemainingInClimb(tier->CurrentOptInStartedVal(), tier->OptInVal());
        optInButtonLabel->SetText(texts->Translate("all_Start"));
        winXLevelsLabel->SetText(
            texts->Translate(IsChampionTier(*tier) ? "bclimb_startTier4Body" : "bclimb_startRegBody",
                             winXLevelsColor.RgbDigits(), tier->WinStreakGoal()));
    } else if (state == Locked) {
        left = RemainingInClimb(tier->CurrentLockedStartedVal(), tier->LockedVal());
        optInButtonLabel->SetText(texts->Translate("all_Continue"));
        winXLevelsLabel->SetText(texts->Translate("bclimb_lockedBody"));
    }
    // Leaves the time labels as they are when there is nothing to count down.
    if (left < 1)
        return;
    const std::string time = TimeLeftInClimb(left);
    // Both labels get the same time, as just one of their parent objects is active.
    bannerTimerLabel->SetText(time);
    lockedTimerCopyLabel->SetText(time);
}

// --- Joining ---

static std::string JoiningError(std::string_view code) {
    // BC_0 stands for a missing tier, and BC_1 for a join that was refused or threw an exception.
    // The sentence itself doesn't go through the translation service.
    return Format("An error is preventing you from opting in. If the issue continues, please contact support with "
                  "error code: {0}",
                  code);
}

void BiscaneClimbStartPopup::OptIn() {
    if (!tier)
        return ShowError(JoiningError("BC_0"));
    // While the tier is locked, the same button reads "Continue" and just closes the popup.
    if (tier->CurrentModelTaskState() == Locked)
        return Close();
    // Keeps a second tap from starting another join while the connection is checked. ShowError
    // enables the button again.
    optInButton->SetInteractable(false);
    ServiceRef<IConnectionService>()->Ping(Delegate(this, &BiscaneClimbStartPopup::OnConnectionPinged));
}

void BiscaneClimbStartPopup::OnConnectionPinged(bool connected) {
    // The player may have closed the popup meanwhile.
    if (!IsOpen() || Hiding())
        return;
    if (!connected)
        return ShowError(Services::Translation()->Translate("all_offlineStart"));
    // Checked again because the answer to the ping can come later, and a redraw in between may
    // have found no tier.
    if (!tier)
        return ShowError(JoiningError("BC_0"));
    const auto joining = tier->OptIn();
    if (!joining)
        return;
    // The answer may arrive after this popup has gone, so the callback holds a Ref and tests it
    // before the call.
    const auto tell = [self = Ref(this)](bool success) {
        if (self)
            self->OnOptInComplete(success);
    };
    // An exception takes the same way as a refusal and also ends in BC_1.
    joining->Then(tell)->Catch([tell](const std::exception_ptr &) { tell(false); });
}

void BiscaneClimbStartPopup::OnOptInComplete(bool success) {
    if (!success)
        return ShowError(JoiningError("BC_1"));
    // Comes before Close, because FindFlow needs climb, which OnHideComplete sets to null. Without
    // a flow the popup simply closes.
    if (BaseBiscaneClimbUiFlow *flow = FindFlow())
        flow->AddOptedInUiFlow();
    Close();
}

// Picks the flow that belongs to the place the popup was opened from, as its config tells. The
// result is null if the component is missing or isn't a BaseBiscaneClimbUiFlow.
BaseBiscaneClimbUiFlow *BiscaneClimbStartPopup::FindFlow() const {
    using enum BiscaneClimbStartPopupConfig::UiFlowSource;
    if (!climb)
        return nullptr;
    switch (Config().GetUiFlowSource()) {
    case MapProgressEvent:
        return dynamic_cast<BaseBiscaneClimbUiFlow *>(climb->GetComponent<IMapProgressEventUIFlow>());
    case Badge:
        return dynamic_cast<BaseBiscaneClimbUiFlow *>(climb->GetComponent<IDefaultPopupFlow>());
    }
    return nullptr;
}

void BiscaneClimbStartPopup::ShowError(std::string_view text) {
    optInButton->SetInteractable(true);
    simpleErrorTooltipLabel->SetText(text);
    simpleErrorTooltip->Show(true, true, 1.7f);
}

void BiscaneClimbStartPopup::Close() {
    BiscaneClimbPopup::Close();
    // Without this, a state change during the hiding would redraw the popup, start its clips and
    // follow the ticker again.
    handlers.Remove();
    // Stops both clips, so it needn't know which kind of tier was shown last.
    StopClimbClip(tier4Animation);
    StopClimbClip(tier3Animation);
    chefAnimator->SetEnabled(false);
    SecondTicker::Leave({this, &BiscaneClimbStartPopup::UpdateTimerText});
}

void BiscaneClimbStartPopup::OnHideComplete() {
    // Cleared before the base call, within which the next popup may open. Methods that run later
    // test these for null.
    climb = nullptr;
    tier = nullptr;
    BiscaneClimbPopup::OnHideComplete();
}

void BiscaneClimbStartPopup::Describe(TypeDescription<BiscaneClimbStartPopup> type) {
    using Self = BiscaneClimbStartPopup;
    // OptIn is registered by name although it is private, since the button calls it.
    type.Base<BiscaneClimbPopup>()
        .Fields<&Self::lockedBackgroundObj, &Self::unlockedBackgroundObj, &Self::winXLevelsLabel,
                &Self::winXLevelsColor, &Self::bannerTimerObj, &Self::bannerTimerLabel, &Self::lockedTimerObj,
                &Self::lockedTimerCopyLabel, &Self::optInButton, &Self::optInButtonLabel, &Self::titleLabel,
                &Self::simpleErrorTooltip, &Self::simpleErrorTooltipLabel, &Self::tiersParentObj, &Self::tier3Animation,
                &Self::biscanesBouncing3, &Self::championParentObj, &Self::tier4Animation, &Self::biscanesBouncing4,
                &Self::limitedStickerObj, &Self::championGateObj, &Self::chefAnimator>()
        .Method<&Self::OptIn>("OptIn");
}
DESCRIBED_TYPE(BiscaneClimbStartPopup, "Tarrowby.BiscaneClimbStartPopup")

// --- The rivals ---

bool BiscaneClimbFindingPlayersPopup::Setup() {
    // Unlike the invitation, this popup can't open without a tier, as its title, rewards and
    // tokens all come from it.
    if (!BiscaneClimbPopup::Setup() || !tier)
        return false;
    ShowClimbRewards(rewardItems, tier->GetCurrentTaskRewards());
    titleLabel->SetText(ClimbTitle(*tier));
    mainBiscaneClimbPlayerToken->InitializeMainPlayerToken();
    // Must be set before SpawnTokens, whose callback counts on from here. The field's initial
    // value covers just the first opening.
    numTokensSpawned = 1;
    playersLoadedLabel->SetText(Format("0/{0}", tier->NumTotalCompetitors()));
    biscaneClimbPlayerTokensBuilder->SpawnTokens(*tier, 0,
                                                 Delegate(this, &BiscaneClimbFindingPlayersPopup::OnTokenSpawned));
    // Active from the start, so the player needn't wait for the last rival.
    continueButtonObj->SetActive(true);
    SetupParts();
    return true;
}

void BiscaneClimbFindingPlayersPopup::OnTokenSpawned() {
    // The player's own token is already counted. With 100 competitors the first call shows 2/100,
    // and the 99th shows 100/100.
    ++numTokensSpawned;
    if (tier)
        playersLoadedLabel->SetText(Format("{0}/{1}", numTokensSpawned, tier->NumTotalCompetitors()));
}

void BiscaneClimbFindingPlayersPopup::Close() {
    BiscaneClimbPopup::Close();
    StopAllRoutines();
}
void BiscaneClimbFindingPlayersPopup::OnHideComplete() {
    // Waits until the popup is hidden, so that the tokens don't vanish while it is still on
    // screen.
    biscaneClimbPlayerTokensBuilder->Cleanup();
    BiscaneClimbPopup::OnHideComplete();
}

void BiscaneClimbFindingPlayersPopup::Describe(TypeDescription<BiscaneClimbFindingPlayersPopup> type) {
    using Self = BiscaneClimbFindingPlayersPopup;
    type.Base<BiscaneClimbPopup>()
        .Fields<&Self::titleLabel, &Self::playersLoadedLabel, &Self::biscaneClimbPlayerTokensBuilder,
                &Self::continueButtonObj, &Self::mainBiscaneClimbPlayerToken, &Self::rewardItems>();
}
DESCRIBED_TYPE(BiscaneClimbFindingPlayersPopup, "Tarrowby.BiscaneClimbFindingPlayersPopup")

// --- The rules ---

bool BiscaneClimbInfoPopup::Setup() {
    if (!BiscaneClimbPopup::Setup())
        return false;
    SetupParts();
    // Comes before the tier check, so it also takes effect when Setup then returns false.
    climb->SetSeenInfoPopup();
    if (!tier)
        return false;
    const auto texts = Services::Translation();
    titleLabel->SetText(texts->Translate(tier->GetTitleKey()));
    const bool hasKeys = climb->GoldenKeysEnabled();
    for (const BiscaneClimbInstruction *row : {&instructionOne, &instructionTwo, &instructionThree}) {
        // Each row holds both pictures, and exactly one of them is shown.
        row->GoldenKeysEnabledImageObj->SetActive(hasKeys);
        row->GoldenKeysDisableImageObj->SetActive(!hasKeys);
    }
    // With keys the rows read A, B, C. Without them they read D, A, B, so the two shared texts
    // move down by one row.
    const std::string win = texts->Translate("bclimb_infoBeatA", tier->WinStreakGoal());
    const std::string share = texts->Translate("bclimb_infoBeatB");
    instructionOne.InstructionLabel->SetText(
        hasKeys ? win : texts->Translate("bclimb_infoBeatD", tier->NumOtherCompetitors()));
    instructionTwo.InstructionLabel->SetText(hasKeys ? share : win);
    instructionThree.InstructionLabel->SetText(hasKeys ? texts->Translate("bclimb_infoBeatC") : share);
    return true;
}

// The rows are plain structs without a base. The popup's own Describe lists them as fields.
void BiscaneClimbInfoPopup::BiscaneClimbInstruction::Describe(TypeDescription<BiscaneClimbInstruction> type) {
    using Self = BiscaneClimbInstruction;
    type.Fields<&Self::GoldenKeysEnabledImageObj, &Self::GoldenKeysDisableImageObj, &Self::InstructionLabel>();
}
void BiscaneClimbInfoPopup::Describe(TypeDescription<BiscaneClimbInfoPopup> type) {
    using Self = BiscaneClimbInfoPopup;
    type.Base<BiscaneClimbPopup>()
        .Fields<&Self::instructionOne, &Self::instructionTwo, &Self::instructionThree, &Self::titleLabel>();
}
DESCRIBED_TYPE(BiscaneClimbInfoPopup, "Tarrowby.BiscaneClimbInfoPopup")

}
