/*
 * Presents the outcome of a step or of the whole event and leads on to the prize. ShowOverlay
 * stores the context and the caller's callback, then the state decides which clip and texts are
 * used and which handler the button gets. Both buttons are bound once and call through a stored
 * member pointer, so a screen changes its behaviour by replacing that pointer. The handlers
 * acknowledge the result on the model, then either hide the overlay or go through Claim, which
 * hides it after the reward flow. The callback runs from HideOverlay.
 */
#include "Game/LiveEvents/LastBaker/Screens/BattleLeaderboardGemRewardOverlay.h"

#include "Game/Profile/PlayerIconComponent.h"

#include "Engine/Rewards/IRewardFlowManager.h"
#include "Engine/Rewards/IRewardService.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Conversion.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Hostside/Animation/ClipPlayer.h"
#include "Hostside/Scene/SceneObject.h"
#include "LeaderboardsSdk/LeaderboardsService.h"

namespace Tarrowby {

using namespace Norvex;
using RewardOverlay = BattleLeaderboardGemRewardOverlay;
using OverlayState = BattleLeaderboardGemPresentationState;

static std::string Translated(std::string_view key) { return Services::Translation()->Translate(key); }
// Expects a place counted from 1, so ranks must be raised by one before they get here: 3 becomes
// "#3".
static std::string TextOfPlace(int32_t ordinal) { return "#" + ToText(ordinal); }

// Works without a model or a record and writes "null" in their place. The steps are printed as the
// model counts them, from 0.
std::string BattleLeaderboardGemPresentationContext::ToString() const {
    const auto nameOf = [](bool is) { return is ? "True" : "False"; };
    std::string text = "BattleLeaderboardGemPresentationContext ";
    text += Format("[State={0}, IsDebugMode={1}, ", NameOf(State), nameOf(IsDebugMode));
    text += "Step=" + (Model ? Format("{0}/{1}", Model->CurrentStep(), Model->LastStep()) : "null");
    text += std::string(", Eliminated=") + (Model ? nameOf(Model->Eliminated()) : "null");
    // The value of the step type plus one is the index, so -1 gives "Unknown", 0 "Elimination" and
    // 1 "Final". The order here has to follow the values of the enum.
    static constexpr std::string_view stepTypes[] = {"Unknown", "Elimination", "Final"};
    if (const auto &record = PresentationCustomRewardRecord)
        text += Format(", Reward={0}, rank={1}, score={2}", stepTypes[int32_t(record->StepType) + 1], record->Rank,
                       record->Score);
    else
        text += ", Reward=null";
    return text + "]";
}

// --- Lifecycle ---

void RewardOverlay::OnCreated() {
    // Bound once for the life of the component. What a click does is decided later, by the handler
    // that is stored when a screen is set up.
    eliminationStepButton->Clicked.Add(Delegate(this, &RewardOverlay::OnStepButtonClicked));
    finalRankButton->Clicked.Add(Delegate(this, &RewardOverlay::OnFinalButtonClicked));
}

void RewardOverlay::Initialize(IBattleLeaderboardGemModel &model) {
    battleLeaderboardGemModel = &model;
    // Besides hiding the root, this runs and clears a callback that is still pending from an
    // earlier showing.
    HideOverlay();
}

// After this a click that leads to Claim only hides the overlay, and the acknowledging helpers do
// nothing, since each of them tests the model first.
void RewardOverlay::Cleanup() {
    battleLeaderboardGemModel = nullptr;
    context = {};
}

void RewardOverlay::HideOverlay() {
    root->SetActive(false);
    // The member is emptied before the call, so the callback runs once per showing. It may also
    // call ShowOverlay again: the new callback is then kept, and the root, switched off above,
    // stays on.
    if (const Action onComplete = std::exchange(onShowComplete, {}))
        onComplete();
}

// --- Outcomes ---

void RewardOverlay::ShowOverlay(PresentationContext newContext, Action onComplete) {
    // Has to be stored before the switch, because the methods called from there read the record
    // through the context.
    context = std::move(newContext);
    onShowComplete = std::move(onComplete);
    root->SetActive(true);
    // Both halves start hidden, so that nothing of an earlier outcome is left on screen.
    eliminationStepOverlayParent->SetActive(false);
    finalRankOverlayParent->SetActive(false);

    static constexpr std::string_view eliminated = "battleLeaderboard_MEP_description_eliminated";
    static constexpr std::string_view survived = "battleLeaderboard_MEP_description_maintained";
    static constexpr std::string_view otherWins = "battleLeaderboard_competitorWinFinal";
    switch (context.State) {
    // The four step states combine two choices. Eliminated or survived decides the description and
    // which acknowledgement is made; claimable or not decides the picture, the button text and
    // whether the click leads to Claim.
    case OverlayState::EliminatedClaimable:
        return ShowStep("eliminationClaimable", eliminated, true, &RewardOverlay::OnEliminatedClaimButtonClicked);
    case OverlayState::EliminatedNoClaimable:
        return ShowStep("eliminationNoClaimable", eliminated, false, &RewardOverlay::OnEliminatedContinueButtonClicked);
    case OverlayState::SurvivedClaimable:
        return ShowStep("survivedClaimable", survived, true, &RewardOverlay::OnSurvivalClaimButtonClicked);
    case OverlayState::SurvivedNoClaimable:
        return ShowStep("survivedNoClaimable", survived, false, &RewardOverlay::OnSurvivalContinueButtonClicked);
    // The winner claims with his first click. The other two final states show the winner first,
    // and the player's own place only after a click on Continue.
    case OverlayState::FinalFirstPlaceReward:
        ShowOwnVictory();
        return ShowFinal("finalFirstPlacePlayer", "battleLeaderboard_playerWinFinal", "all_Claim",
                         &RewardOverlay::OnFinalRankFirstPlaceButtonClicked);
    case OverlayState::FinalClaimable:
        SetupFinalCompetitorIconComponent();
        return ShowFinal("finalClaimable", otherWins, "all_Continue", &RewardOverlay::OnFinalRankContinueButtonClicked);
    case OverlayState::FinalNoClaimable:
        SetupFinalCompetitorIconComponent();
        return ShowFinal("finalNoClaimable", otherWins, "all_Continue",
                         &RewardOverlay::OnFinalRankContinueButtonClicked);
    case OverlayState::Locked:
    case OverlayState::Unknown:
        return TryAcknowledgeFinalPresentation();
    case OverlayState::Normal:
        return;
    }
    // Reached only by a value that has no case above, such as a newly added state.
    throw OutOfRangeError("The overlay has no state " + ToText(int32_t(context.State)));
}

// Points into the context, so the result must not be kept beyond the next ShowOverlay or Cleanup.
const BattleLeaderboardGemCustomRewardRecord *RewardOverlay::Record() const {
    return context.PresentationCustomRewardRecord ? &*context.PresentationCustomRewardRecord : nullptr;
}

// A valid record goes first, since it belongs to the result being presented; the rank last
// observed by the model is the fallback. Ranks count from 0, so rank 4 is shown as 5. With neither
// source the result is 0.
int32_t RewardOverlay::ShownOrdinal() const {
    if (const auto *record = Record(); record && record->IsValid())
        return record->Rank + 1;
    return battleLeaderboardGemModel ? battleLeaderboardGemModel->LastObservedRank() + 1 : 0;
}

// A missing player or clip is skipped, and the texts and the button handler are still in place.
void RewardOverlay::Play(std::string_view clip) const {
    if (rewardAnim && rewardAnim->GetClip(clip))
        rewardAnim->Play(clip);
}

void RewardOverlay::ShowStep(std::string_view clip, std::string_view descriptionKey, bool isClaimable,
                             ButtonHandler handler) {
    eliminationStepUpperLabel->SetText(Translated("all_youplaced"));
    eliminationStepRankTemp->SetText(TextOfPlace(ShownOrdinal()));
    eliminationStepLowerLabel->SetText(Translated(descriptionKey));
    eliminationStepButtonLabel->SetText(Translated(isClaimable ? "all_Claim" : "all_Continue"));
    // The gift box depends on the place, so it is chosen by the same ordinal as the text above.
    // Without a prize the player's own icon is set up instead.
    if (isClaimable)
        eliminationStepGiftboxImage->SetSprite(
            rewardContainerProvider->GetContainerClosedSpriteOrdinal(ShownOrdinal()));
    else
        eliminationStepPlayerIconComponent->SetupWithLocalPlayer();
    // The click calls this pointer without looking at the state again, so it has to be replaced
    // for each outcome.
    stepButtonHandler = handler;
    Play(clip);
}

// Sets only what the final outcomes have in common. The winner's icon and score must have been
// prepared before, by ShowOwnVictory or SetupFinalCompetitorIconComponent.
void RewardOverlay::ShowFinal(std::string_view clip, std::string_view titleKey, std::string_view buttonKey,
                              ButtonHandler handler) {
    finalRankTopLabel->SetText(Translated(titleKey));
    finalRankButtonLabel->SetText(Translated(buttonKey));
    finalButtonHandler = handler;
    Play(clip);
}

void RewardOverlay::ShowOwnVictory() const {
    // Needed because SetupFinalCompetitorIconComponent may have switched the same icon off.
    finalRankPanelPlayerIconComponent->Host()->SetActive(true);
    finalRankPanelPlayerIconComponent->SetupWithLocalPlayer();
    finalRankFirstPlaceScoreLabel->SetText(Record() ? ToText(Record()->Score)
                                                    : Translated("og_share_levelreward_special_title"));
}

// The winner is looked up asynchronously, so the icon and score are blanked first. They stay blank
// when there is no model or the ranking comes back empty.
void RewardOverlay::SetupFinalCompetitorIconComponent() const {
    finalRankPanelPlayerIconComponent->Host()->SetActive(false);
    finalRankFirstPlaceScoreLabel->SetText("");
    if (!battleLeaderboardGemModel)
        return;
    // The answer may arrive after the overlay is gone, so the lambda holds a Ref and tests it
    // before touching any member.
    const auto show = [self = Ref(this)](const Kelvane::LeaderboardsSdk::Leaderboard &top) {
        if (!self || top.Entries.empty())
            return;
        self->finalRankPanelPlayerIconComponent->Host()->SetActive(true);
        self->finalRankPanelPlayerIconComponent->SetupWithPlayerId(top.Entries[0].Id);
        self->finalRankFirstPlaceScoreLabel->SetText(ToText(top.Entries[0].Score));
    };
    Kelvane::LeaderboardsSdk::LeaderboardsService::Service()
        ->GetPlayersLeaderboard(battleLeaderboardGemModel->LeaderboardEvent(),
                                battleLeaderboardGemModel->ConfigSegment(), 0, 1)
        ->Then(show);
}

// --- Buttons ---

void RewardOverlay::MarkStepAcknowledged(void (IBattleLeaderboardGemElimination::*mark)()) const {
    // The mark is passed as a member pointer, so both kinds share this lookup. Without a model or
    // an elimination component nothing is marked.
    auto *elimination = battleLeaderboardGemModel
                            ? battleLeaderboardGemModel->GetComponent<IBattleLeaderboardGemElimination>()
                            : nullptr;
    if (elimination)
        (elimination->*mark)();
}

void RewardOverlay::TryAcknowledgeFinalPresentation() const {
    if (battleLeaderboardGemModel)
        battleLeaderboardGemModel->TryAcknowledgeFinalPresentation();
}

void RewardOverlay::OnEliminatedClaimButtonClicked() {
    // Marked before claiming, because Claim may hide the overlay at once and so run the caller's
    // callback, which should find the step acknowledged.
    MarkStepAcknowledged(&IBattleLeaderboardGemElimination::MarkEliminatedAcknowledged);
    OnClaimRewardsButtonClicked();
}
void RewardOverlay::OnEliminatedContinueButtonClicked() {
    MarkStepAcknowledged(&IBattleLeaderboardGemElimination::MarkEliminatedAcknowledged);
    // No Claim follows on this path, so the final presentation is acknowledged here, again before
    // the callback runs.
    TryAcknowledgeFinalPresentation();
    HideOverlay();
}
void RewardOverlay::OnSurvivalClaimButtonClicked() {
    MarkStepAcknowledged(&IBattleLeaderboardGemElimination::MarkSurvivalAcknowledged);
    OnClaimRewardsButtonClicked();
}
void RewardOverlay::OnSurvivalContinueButtonClicked() {
    MarkStepAcknowledged(&IBattleLeaderboardGemElimination::MarkSurvivalAcknowledged);
    TryAcknowledgeFinalPresentation();
    HideOverlay();
}

// Second screen of the final, reached from the winner's screen. It shows the player's own place,
// and the button then either claims or closes.
void RewardOverlay::OnFinalRankContinueButtonClicked() {
    const bool isClaimable = context.State == OverlayState::FinalClaimable;
    // With a prize this is left to Claim, so the final isn't acknowledged before the player has
    // claimed.
    if (!isClaimable)
        TryAcknowledgeFinalPresentation();
    finalRankYouPlacedLabel->SetText(Translated("all_youplaced"));
    finalRankRankLabel->SetText(TextOfPlace(ShownOrdinal()));
    finalRankButtonLabel->SetText(Translated(isClaimable ? "all_Claim" : "all_Continue"));
    finalRankLowerLabel->SetText(Translated(isClaimable ? "dailyspecials_subtitle1" : "all_better_luck_next_time"));
    if (isClaimable)
        finalRankGiftboxImage->SetSprite(rewardContainerProvider->GetContainerClosedSpriteOrdinal(ShownOrdinal()));
    else
        finalRankCenterPlayerIconComponent->SetupWithLocalPlayer();
    // Replaces this very method as the handler; otherwise the next click would show the same
    // screen again.
    finalButtonHandler = isClaimable ? &RewardOverlay::OnClaimRewardsButtonClicked : &RewardOverlay::HideOverlay;
    Play(isClaimable ? "finalClaimableEndScreen" : "finalNoClaimableEndScreen");
}

void RewardOverlay::OnFinalRankFirstPlaceButtonClicked() { Claim(1); }
// A record with rank 2 gives place 3. Without a record the place falls back to the model's last
// observed rank.
void RewardOverlay::OnClaimRewardsButtonClicked() { Claim(Record() ? Record()->Rank + 1 : ShownOrdinal()); }

void RewardOverlay::Claim(int32_t ordinal) {
    IBattleLeaderboardGemModel *model = battleLeaderboardGemModel.Get();
    // Nothing can be claimed without a model, but hiding still runs the callback, so the caller
    // isn't left waiting.
    if (!model)
        return HideOverlay();
    // Claims all claimable records, not just the one on screen.
    if (auto *orchestrator = model->GetComponent<IBattleLeaderboardGemOrchestrator>())
        orchestrator->ClaimAllClaimableRewardRecords();
    model->TryAcknowledgeFinalPresentation();
    IRewardSource *const source = model->RewardSource();
    // In debug mode the record was picked by hand, so its rewards are applied directly.
    if (context.IsDebugMode && Record())
        ServiceRef<IRewardService>()->ApplyAll(Record()->EarnedRewards, source);

    // The same data object serves each claim, so the subtitle, its argument and the sprites are
    // set anew for this place.
    rewardSetData->rewardsScreenSubtitleTextKey = "all_pvpSubtitle";
    rewardSetData->RewardsScreenSubtitleArgs = {ordinal};
    rewardContainerProvider->SetContainerSpritesOrdinal(*rewardSetData, ordinal);
    // The overlay stays up behind the reward flow. HideOverlay, and with it the caller's callback,
    // runs when the flow reports completion.
    ServiceRef<IRewardFlowManager>()->ShowPopup(
        {source}, {.rewardSetData = rewardSetData, .onComplete = Delegate(this, &RewardOverlay::HideOverlay)});
}

void RewardOverlay::Describe(TypeDescription<RewardOverlay> type) {
    using Self = RewardOverlay;
    // Lists the scene references and reward data. The model, the context, the callback and the
    // handlers are left out, as they are set at run time.
    type.Base<Component>()
        .Fields<&Self::root, &Self::eliminationStepOverlayParent, &Self::eliminationStepUpperLabel,
                &Self::eliminationStepRankTemp, &Self::eliminationStepLowerLabel,
                &Self::eliminationStepPlayerIconComponent, &Self::eliminationStepGiftboxImage,
                &Self::eliminationStepButton, &Self::eliminationStepButtonLabel, &Self::finalRankOverlayParent,
                &Self::finalRankTopLabel, &Self::finalRankYouPlacedLabel, &Self::finalRankRankLabel,
                &Self::finalRankLowerLabel, &Self::finalRankCenterPlayerIconComponent,
                &Self::finalRankPanelPlayerIconComponent, &Self::finalRankFirstPlaceScoreLabel,
                &Self::finalRankGiftboxImage, &Self::finalRankButton, &Self::finalRankButtonLabel, &Self::rewardAnim,
                &Self::rewardSetData, &Self::rewardContainerProvider>();
}
// A new state needs a name in the list below as well as a case in ShowOverlay, which throws for
// values it doesn't know.
DESCRIBED_TYPE(BattleLeaderboardGemRewardOverlay, "Tarrowby.BattleLeaderboardGemRewardOverlay")

DESCRIBED_ENUM(BattleLeaderboardGemPresentationState, "Tarrowby.BattleLeaderboardGemPresentationState",
               {"Unknown", OverlayState::Unknown}, {"Locked", OverlayState::Locked},
               {"EliminatedClaimable", OverlayState::EliminatedClaimable},
               {"EliminatedNoClaimable", OverlayState::EliminatedNoClaimable},
               {"SurvivedClaimable", OverlayState::SurvivedClaimable},
               {"SurvivedNoClaimable", OverlayState::SurvivedNoClaimable},
               {"FinalFirstPlaceReward", OverlayState::FinalFirstPlaceReward},
               {"FinalClaimable", OverlayState::FinalClaimable}, {"FinalNoClaimable", OverlayState::FinalNoClaimable},
               {"Normal", OverlayState::Normal})

}
