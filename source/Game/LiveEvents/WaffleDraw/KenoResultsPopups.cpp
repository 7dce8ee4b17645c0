/*
 * Shows what the cards have won and lets the player claim it. The list popup takes scored cards
 * from the model, sorts them and turns them into rows; a tap on a row opens the popup for that
 * card, and a tap on its chest shows a preview of the rewards. Claiming locks the popup, remembers
 * the reward sources and asks the model to complete the event. The answer leads to the reward
 * flow, an error message or straight to closing, and the first two close the popup when they are
 * done.
 */
#include "Game/LiveEvents/WaffleDraw/KenoResultsPopups.h"

#include "Game/Rewards/RewardTooltips.h"

#include "Engine/Rewards/IRewardFlowManager.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Conversion.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

// --- Card in the list ---

void KenoCardResultsScrollObject::EnableChest(bool value) const {
    chestButton->Host()->SetActive(value);
    chestImage->Host()->SetActive(value);
}

void KenoCardResultsScrollObject::SetupWithData(const ListItem &item, int itemIndex, bool asDummy) {
    ScrollObjectV2::SetupWithData(item, itemIndex, asDummy);
    const KenoCardResultsScrollObjectData *const result = Result();
    // Without a result the texts and rewards are left as they were.
    if (!result)
        return;
    cardNumberText->SetText(
        Services::Translation()->Translate(KenoCard::CARD_NUMBER_KEY, result->ScoredCard.CardNumber));
    matchNumberText->SetText(ToText(result->ScoredCard.NumMatches));
    ShowRewards(*result);
}

// Shows one reward as an icon, several as a chest, and hides both if there are none. Jackpot cards
// have no bucket, so their reward is taken from the model and shown as a single icon.
void KenoCardResultsScrollObject::ShowRewards(const KenoCardResultsScrollObjectData &result) const {
    const KenoGemModel::ScoredCard &card = result.ScoredCard;
    const std::optional<RewardModel> jackpot =
        card.IsJackpot && result.KenoModel ? result.KenoModel->TryGetJackpotReward() : std::nullopt;
    const RewardModels rewards = jackpot ? RewardModels{*jackpot} : card.Rewards();
    EnableChest(rewards.size() > 1);
    if (rewards.size() == 1) {
        singleRewardIcon->Display();
        return singleRewardIcon->UpdateViewData(&rewards.front(), true);
    }
    // Reached with no rewards or with several; only the latter needs a chest sprite, which depends
    // on the card's tier.
    singleRewardIcon->Dismiss();
    if (!rewards.empty())
        chestImage->SetSprite(rewardContainerProvider->GetContainerClosedSpriteOrdinal(card.ChestTier()));
}

void KenoCardResultsScrollObject::OnClick() const {
    const KenoCardResultsScrollObjectData *const result = Result();
    if (!result || !result->KenoModel)
        return;
    const auto config = std::make_shared<KenoCardResultsPopupConfig>();
    config->ID = result->KenoModel->Id();
    config->usePooling = false;
    // Copies the card, so the popup doesn't depend on the row's data, which the list clears when
    // it hides.
    config->ScoredCard = std::make_shared<KenoGemModel::ScoredCard>(result->ScoredCard);
    // Opens right away, whereas SetNextPopup would wait for the list to close.
    Services::Popup()->DisplayImmediate(config);
}

void KenoCardResultsScrollObject::OnChestTap() const {
    if (const KenoCardResultsScrollObjectData *result = Result())
        result->OnCardChestTapped(result->ScoredCard, chestImage->GetRectTransform());
}

// --- List of cards ---

bool KenoEventResultsPopup::ScoredCardComparer(const KenoGemModel::ScoredCard &c1, const KenoGemModel::ScoredCard &c2) {
    return c1.NumMatches != c2.NumMatches ? c1.NumMatches > c2.NumMatches : c1.CardNumber < c2.CardNumber;
}

void KenoEventResultsPopup::OnCreated() {
    KenoPopup::OnCreated();
    // Turns the list of templates into a lookup by row type, which ShowCards passes to the
    // container. If a type is listed twice, the later entry wins.
    for (const ScrollObjectTypeTemplate &each : scrollObjectTypeTemplates)
        containerTemplateDict[each.ScrollObjectType] = each.ScrollObjectRef;
}

void KenoEventResultsPopup::Initialize() {
    KenoGemModel &keno = *Keno();
    tapCardTooltip->HideInstant();
    bonusRewardTooltip->HideInstant();
    const RewardModels treats = keno.BonusRewards();
    // Set in both directions, so a chest left over from an earlier showing disappears when there
    // is no bonus.
    bonusRewardChest->SetActive(!treats.empty());
    if (!treats.empty()) {
        bonusRewardChestImage->SetSprite(chestSpriteProvider->GetChestClosedSprite(keno.BonusRewardChestSize()));
        bonusRewardTooltip->Setup(treats, RewardHolderView::RewardTextFormat::GenericRewardToolTipRewardTable);
    }
    std::vector<KenoGemModel::ScoredCard> cards = keno.GetScoredCards();
    std::ranges::sort(cards, &KenoEventResultsPopup::ScoredCardComparer);
    // Looks at the rewards themselves, since the settings may have none for some numbers of matches.
    const bool hasWon = !treats.empty() || std::ranges::any_of(cards, [&](const KenoGemModel::ScoredCard &card) {
        return card.IsJackpot || !card.Rewards().empty();
    });
    claimButtonText->SetText(Services::Translation()->Translate(hasWon ? CLAIM_ALL_KEY : CONTINUE_KEY));
    ShowCards(cards);
    // Undoes the lock from OnClaimButton, in case the popup is shown again.
    SetInteractive(true);
    // From here on the event opens with these results instead of the drawing.
    keno.SetSkipToRewards(true);
}

void KenoEventResultsPopup::ShowCards(const std::vector<KenoGemModel::ScoredCard> &cards) {
    // Rows are rebuilt from scratch, since this list is also what ScrollToIndex measures its index
    // against.
    scrollObjectDataList.clear();
    for (const KenoGemModel::ScoredCard &card : cards) {
        // The row type picks the template, so jackpot cards can have a look of their own.
        const auto row = std::make_shared<KenoCardResultsScrollObjectData>(
            card.IsJackpot ? ScrollObjectTypeEnum::KenoCardJackpot : ScrollObjectTypeEnum::KenoCard);
        row->KenoModel = Keno();
        row->ScoredCard = card;
        row->OnCardChestTapped = Delegate(this, &KenoEventResultsPopup::ShowRewardPreviewTooltip);
        scrollObjectDataList.push_back(row);
    }
    containerV2->SetData(containerTemplateDict, scrollObjectDataList, false, false);
    scrollViewControllerV2->RefreshItemContainers(true);
    ScrollToIndex(0);
}

void KenoEventResultsPopup::ScrollToIndex(int32_t index) {
    // Stops a running scroll first, so that two routines don't move the list at once.
    CleanupScrollRoutine();
    scrollViewControllerV2->ResetScrollPos();
    // An empty list has no index 0, and then no routine is started.
    if (index < int32_t(scrollObjectDataList.size()))
        scrollingRoutine = StartRoutine(scrollViewControllerV2->ScrollToIndex(containerV2, index, true, true, 1));
}

void KenoEventResultsPopup::OnShowComplete() {
    KenoPopup::OnShowComplete();
    // The hint about tapping a card appears once: it is marked as complete as soon as it is shown.
    if (!Keno() || KenoGemModel::IsFTUECompleted(KenoGemModel::FTUE::Card_Results))
        return;
    tapCardTooltip->Show(true, true, 2.5f);
    KenoGemModel::MarkFTUEComplete(KenoGemModel::FTUE::Card_Results, true);
}

void KenoEventResultsPopup::OnHideComplete() {
    // The routine is stopped before the rows are cleared, since it scrolls to one of them.
    CleanupScrollRoutine();
    scrollObjectDataList.clear();
    containerV2->Cleanup(false, true);
    KenoPopup::OnHideComplete();
}

void KenoEventResultsPopup::SetInteractive(bool value) const { GetComponent<CanvasGroup>()->SetInteractable(value); }

void KenoEventResultsPopup::ShowBonusRewardTooltip() const { bonusRewardTooltip->Show(); }

// Uses the card's own rewards only, which are empty for a jackpot card; its row hides the chest,
// so it doesn't get here.
void KenoEventResultsPopup::ShowRewardPreviewTooltip(const KenoGemModel::ScoredCard &scoredCard,
                                                     RectTransform *position) {
    rewardPreviewTooltip
        ->UpdateViewData(scoredCard.Rewards(), position, RewardHolderView::RewardTextFormat::RewardFormatter, -1)
        .Show();
}

// --- The claim ---

void KenoEventResultsPopup::OnClaimButton() {
    if (!Keno())
        return;
    // Blocks further taps while the completion is running. Nothing in the claim's callbacks
    // unlocks it, as they all lead to Close.
    SetInteractive(false);
    CleanupScrollRoutine();
    // Gathered before the event is completed and kept in a member: the sources are owned by these
    // pointers, and TryShowRewardsPopup hands out raw ones.
    rewardSources = Keno()->RewardSources();
    Keno()->CompleteEvent(Delegate(this, &KenoEventResultsPopup::OnEventCompleteAttemptComplete));
}

void KenoEventResultsPopup::OnEventCompleteAttemptComplete(bool success) {
    if (!success)
        ShowErrorMessagePopup(Action(this, &KenoEventResultsPopup::Close));
    else if (!TryShowRewardsPopup())
        Close();
}

// Returns false if the flow has nothing to show, and the caller then closes the popup. Otherwise
// closing is left to the flow's onComplete.
bool KenoEventResultsPopup::TryShowRewardsPopup() {
    IRewardFlowManager::Sources sources;
    for (const auto &source : rewardSources)
        sources.push_back(source.get());
    const ServiceRef<IRewardFlowManager> flow;
    if (!flow->HasRewards(sources))
        return false;
    flow->ShowPopup(sources,
                    {.rewardSetData = rewardSetData, .onComplete = Action(this, &KenoEventResultsPopup::Close)});
    return true;
}

void KenoEventResultsPopup::ShowErrorMessagePopup(const Action &onComplete) {
    const auto message = BasicMessagePopupConfig::Trouble("all_error_server");
    // Both ways out of the message get the same action, so the results popup closes however the
    // player dismisses it.
    message->affirmativeActions = {onComplete};
    message->closeActions = {onComplete};
    Services::Popup()->DisplayImmediate(message);
}

// --- Results of one card ---

void KenoCardResultsPopup::Initialize() {
    const KenoGemModel::ScoredCard &scored = *Config().ScoredCard;
    card->SetupScored(*Keno(), scored);
    const auto texts = Services::Translation();
    // The jackpot is tested first, since its text replaces the count. Exactly one match has its
    // own text, and the general one takes the number, also for 0.
    matchNumberText->SetText(scored.IsJackpot         ? texts->Translate(MATCH_RESULTS_JACKPOT_KEY)
                             : scored.NumMatches == 1 ? texts->Translate(MATCH_RESULTS_1_KEY)
                                                      : texts->Translate(MATCH_RESULTS_X_KEY, scored.NumMatches));
}

void KenoCardResultsScrollObject::Describe(TypeDescription<KenoCardResultsScrollObject> type) {
    using Self = KenoCardResultsScrollObject;
    type.Base<ScrollObjectV2>()
        .Fields<&Self::cardNumberText, &Self::matchNumberText, &Self::singleRewardIcon, &Self::chestImage,
                &Self::chestButton, &Self::rewardContainerProvider>()
        .Methods<&Self::OnClick, &Self::OnChestTap>();
}
void KenoEventResultsPopup::Describe(TypeDescription<KenoEventResultsPopup> type) {
    using Self = KenoEventResultsPopup;
    type.Base<KenoPopup>()
        .Fields<&Self::bonusRewardTooltip, &Self::bonusRewardChest, &Self::bonusRewardChestImage,
                &Self::chestSpriteProvider, &Self::rewardSetData, &Self::claimButtonText, &Self::tapCardTooltip,
                &Self::rewardPreviewTooltip, &Self::scrollObjectTypeTemplates, &Self::scrollViewControllerV2,
                &Self::containerV2>()
        .Methods<&Self::OnClaimButton, &Self::ShowBonusRewardTooltip>();
}
void KenoCardResultsPopup::Describe(TypeDescription<KenoCardResultsPopup> type) {
    type.Base<KenoPopup>().Fields<&KenoCardResultsPopup::card, &KenoCardResultsPopup::matchNumberText>();
}
DESCRIBED_TYPE(KenoCardResultsScrollObject, "Tarrowby.KenoCardResultsScrollObject")
DESCRIBED_TYPE(KenoEventResultsPopup, "Tarrowby.KenoEventResultsPopup")
DESCRIBED_TYPE(KenoCardResultsPopup, "Tarrowby.KenoCardResultsPopup")

}
