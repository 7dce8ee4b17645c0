/*
 * Fills the two offer buttons with a price and with pieces that picture the rewards. The coin
 * button remembers the tier, the coin balance and the cost it last showed, and it asks the manager
 * again with the same tier and balance, so Setup must run before a click can be judged. A click
 * compares a fresh price with the shown one and either redraws the price or passes the click on to
 * the view setter. The video button keeps no such values: its fixed list of pieces is hidden and
 * refilled on each Setup.
 */
#include "Game/OutOfMoves/DesperateBuyButtons.h"

#include "Game/OutOfMoves/DesperateBuyPopupViewSetter.h"
#include "Game/Player/Boosters.h"
#include "Game/Player/LevelUtil.h"
#include "Game/UI/Controls/ButtonStateController.h"

#include "Engine/Services/Services.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"
#include "Hostside/Scene/Instantiate.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

// --- Button for coins ---

DesperateBuyButton::Addition DesperateBuyButton::Setup(int32_t tierIndex, int32_t coinsAtStart,
                                                       const AdditionOptions &options) {
    Host()->SetActive(true);
    // GetDisplayData reads these two fields, so they must be set before it is called.
    shownTier = tierIndex;
    shownForCoins = coinsAtStart;
    const IDesperateBuyManager::DisplayData data = GetDisplayData();
    ShowPrice(data);

    Addition addition;
    for (size_t i = 0; i < data.Rewards.size(); ++i) {
        const Norvex::RewardModel &reward = data.Rewards[i];
        DesperateBuyUIGamePiece &piece = ShowPiece(i, reward);
        // Each reward gets a piece, but only rewards that give moves take part in the animation,
        // and only if the bonus applies.
        if (!options.canPlayAdditionAnim || !data.DoAdditionsApply() || !Boosters::IsKeepPlayingBooster(reward))
            continue;
        addition.canShowAddMovesAnim = true;
        if (options.useShortDBAddSequence) {
            piece.PlayShortAddAnimation(data.BonusMovesBase, reward.Quantity, options.useShortDBAddVfx2,
                                        options.onShortDBAddComplete);
        } else {
            // In this branch the caller plays the animation, so it needs the piece. If several
            // rewards give moves, the last one becomes the target. The short animation above runs
            // on the piece itself and leaves the target unset.
            addition.additionAnimationTarget = &piece;
            piece.SetQuantityString(data.BonusMovesBase);
        }
    }
    return addition;
}

// Counts the attempts afresh on each call, but keeps the tier and coins of the last Setup. Coins
// gained since then don't change what is asked for.
IDesperateBuyManager::DisplayData DesperateBuyButton::GetDisplayData() const {
    return Norvex::ServiceRef<IDesperateBuyManager>()->GetDisplayData(
        shownTier, LevelAttemptsHelper::GetCurrentLevelAttemptsForDb(), DesperateBuyBoosterHelper::PlusMovesAmount,
        shownForCoins);
}

// Setup counts the index up from 0, so a missing piece is appended at just that index. With two
// pieces from before and three rewards, 0 and 1 are reused and 2 is created.
DesperateBuyUIGamePiece &DesperateBuyButton::ShowPiece(size_t index, const Norvex::RewardModel &reward) {
    if (index >= gamePieces.size())
        return InstantiateDbGamePiece(reward);
    gamePieces[index]->Host()->SetActive(true);
    gamePieces[index]->Initialize(reward);
    return *gamePieces[index];
}

DesperateBuyUIGamePiece &DesperateBuyButton::InstantiateDbGamePiece(const Norvex::RewardModel &reward) {
    // The reference is to the piece, not to the entry in the vector, so it stays valid when the
    // vector grows.
    DesperateBuyUIGamePiece &piece = *gamePieces.emplace_back(Instantiate(gamePieceTemplate, gamePieceContainer.Get()));
    piece.Initialize(reward);
    return piece;
}

void DesperateBuyButton::ShowPrice(const IDesperateBuyManager::DisplayData &data) {
    // This is the amount to pay, even in a sale, because OnClick compares it with Cost.
    shownCost = data.Cost;
    const auto texts = Norvex::Services::Translation();
    buttonText->SetText(texts->Translate(PLAY_ON_VIDEO) + R"( <sprite name="coin">)");
    // With a Cost of 16 and an UnDiscountedCost of 40, a sale shows 40 here and 16 on the tag. A
    // Cost of 0 shows the FREE text on the tag, but outside a sale it shows as 0.
    costText->SetText(ToText(data.IsSale() ? data.UnDiscountedCost : data.Cost));
    saleCrossout->SetActive(data.IsSale());
    saleTag->SetActive(data.IsSale());
    if (data.IsSale())
        saleTagText->SetText(data.Cost > 0 ? ToText(data.Cost) : texts->Translate(FREE));
    discountBadge->SetActive(data.ShowDiscountBadge());
    if (data.ShowDiscountBadge())
        discountBadgeText->SetText(texts->Translate(X_PERCENT_OFF, data.DiscountPercent));
}

// Setup doesn't hide pieces that it has no reward for, so this must run before a Setup with fewer
// rewards. The pieces are only switched off, and ShowPiece uses them again.
void DesperateBuyButton::Cleanup() {
    buttonStateController->StopPulse();
    Host()->SetActive(false);
    for (const Ref<DesperateBuyUIGamePiece> &piece : gamePieces)
        piece->Host()->SetActive(false);
}

// After a changed price the player has to click again. ShowPrice has stored the new cost by then,
// so the second click goes through if the price holds.
void DesperateBuyButton::OnClick() {
    // The configuration may have changed the price since it was shown.
    if (const IDesperateBuyManager::DisplayData data = GetDisplayData(); data.Cost != shownCost)
        ShowPrice(data);
    else
        viewSetter->OnDesperateBuyButtonClick();
}

// --- Button for a video ---

void DesperateBuyAdButton::Setup(const std::optional<Norvex::RewardModels> &rewards) {
    // Clears what an earlier call has shown, so that pieces without a reward this time stay
    // hidden.
    Hide();
    if (!rewards)
        return;
    auto piece = boosters.begin();
    for (const Norvex::RewardModel &reward : *rewards) {
        // The iterator moves on only when a piece is filled, so skipped rewards leave no gap. With
        // one piece and the rewards coins, moves, moves, the first moves fill it and the second
        // are dropped.
        if (piece == boosters.end() || !Boosters::IsKeepPlayingBooster(reward))
            continue;
        (*piece)->Host()->SetActive(true);
        (*piece++)->Initialize(reward);
    }
    Host()->SetActive(true);
    SetInteractable(true);
}

void DesperateBuyAdButton::Hide() {
    SetInteractable(false);
    Host()->SetActive(false);
    for (const Ref<DesperateBuyUIGamePiece> &piece : boosters)
        piece->Host()->SetActive(false);
}

void DesperateBuyButton::Describe(TypeDescription<DesperateBuyButton> type) {
    using Self = DesperateBuyButton;
    // gamePieces and the shown values aren't listed, as they are filled while the game runs.
    type.Base<Component>()
        .Fields<&Self::gamePieceContainer, &Self::gamePieceTemplate, &Self::buttonText, &Self::costText,
                &Self::buttonStateController, &Self::saleCrossout, &Self::saleTag, &Self::saleTagText,
                &Self::discountBadge, &Self::discountBadgeText, &Self::viewSetter>()
        .Methods<&Self::OnClick>();
}
void DesperateBuyAdButton::Describe(TypeDescription<DesperateBuyAdButton> type) {
    type.Base<Component>().Fields<&DesperateBuyAdButton::button, &DesperateBuyAdButton::boosters>();
}
DESCRIBED_TYPE(DesperateBuyButton, "Tarrowby.DesperateBuyButton")
DESCRIBED_TYPE(DesperateBuyAdButton, "Tarrowby.DesperateBuyAdButton")

}
