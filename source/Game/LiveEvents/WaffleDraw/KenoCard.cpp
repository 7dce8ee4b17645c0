/*
 * Draws a card of numbers and lets the player mark them. Setup prepares a card in play, where a
 * click runs ToggleNumber, which checks the rules, changes the model, starts the animation and
 * then tells the owner. SetupScored shows a card already handed in, without clicks and with the
 * drawn numbers pointed out. The views work with indices from 0 but show numbers from 1, and the
 * same views can serve either kind of card, so each setup resets what the other may have left.
 */
#include "Game/LiveEvents/WaffleDraw/KenoCard.h"

#include "Engine/Services/Services.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Conversion.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"

namespace Tarrowby {

using namespace Norvex;

// --- One number ---

void KenoNumber::Setup(int32_t number, bool isSelected, bool wasPreviouslySelected, bool isJackpotNumber,
                       Action onClick) {
    // Stopped first, so that a clip still running from earlier use can't go on changing the circle
    // after it is reset below.
    animation->Stop();
    numberText->SetText(ToText(number));
    selectionCircle->SetFillAmount(isSelected ? 1 : 0);
    selectionCircle->SetColor(Color::White);
    // A number without an action can't be clicked, which is how SetupScored turns its numbers off.
    button->SetEnabled(bool(onClick));
    clicked = std::move(onClick);
    previouslySelectedPip->SetActive(wasPreviouslySelected);
    backingImage->SetColor(number % 2 != 0 ? backingOddColor : backingEvenColor);
    // A drawn number gets the checkmark if the player chose it and the cross if not. Numbers that
    // weren't drawn get neither, and nor does a card in play, since Setup passes false for all.
    checkmark->SetActive(isJackpotNumber && isSelected);
    xMark->SetActive(isJackpotNumber && !isSelected);
}

// Puts the circle at its starting amount before the clip plays, so the animation doesn't depend on
// how far an earlier one got.
void KenoNumber::Fill(float from, const Ref<AnimationClip> &clip) const {
    selectionCircle->SetColor(Color::White);
    selectionCircle->SetFillAmount(from);
    animation->Stop();
    animation->Play(clip->Name());
}

// --- One card ---

void KenoCard::ShowCardNumber(int32_t number) const {
    cardNumberText->SetText(Services::Translation()->Translate(CARD_NUMBER_KEY, number));
}

void KenoCard::Setup(KenoGemModel &model, Action onNumberToggled, Action onCardNumberButton,
                     Action onSelectedNumberButton, Delegate<void(std::string_view textKey)> playFloatText,
                     bool allowInput) {
    OnNumberToggled = std::move(onNumberToggled);
    OnCardNumberButton = std::move(onCardNumberButton);
    OnSelectedNumberButton = std::move(onSelectedNumberButton);
    PlayFloatText = std::move(playFloatText);
    for (int32_t index = 0; index < int32_t(numbers.size()); ++index) {
        const Ref<KenoNumber> &view = numbers[size_t(index)];
        // The model may be gone by the time of a click, so it is held in a Ref and tested on each
        // one. The click then does nothing.
        const auto toggle = [this, keno = Ref(&model), view, index] {
            if (keno)
                ToggleNumber(*keno, *view, index);
        };
        view->Setup(index + 1, model.IsNumberMarked(index), model.IsNumberPreviouslyMarked(index), false,
                    {this, toggle});
    }
    ShowCardNumber(model.CardNumber());
    canvasGroup->SetBlocksRaycasts(allowInput);
    selectedNumberText->Host()->SetActive(true);
    UpdateSelected(model.NumSelected(), model.NumChoices());
}

void KenoCard::SetupScored(const KenoGemModel &model, const KenoGemModel::ScoredCard &scoredCard) {
    // Drops the callback of a card that was in play before, as nothing can be toggled here.
    OnNumberToggled = {};
    for (int32_t index = 0; index < int32_t(numbers.size()); ++index)
        numbers[size_t(index)]->Setup(index + 1, scoredCard.IsNumberMarked(index), false,
                                      std::ranges::count(model.Numbers(), index) > 0);
    ShowCardNumber(scoredCard.CardNumber);
    DisableInput();
    selectedNumberText->Host()->SetActive(false);
}

void KenoCard::UpdateSelected(int32_t numSelected, int32_t numChoices) const {
    selectedNumberText->SetText(Format("{0}/{1}", numSelected, numChoices));
}

// Only shows marks that the model already has: it plays the animations and updates the count, but
// marks nothing itself. Indices without a view are skipped.
void KenoCard::MarkNumbers(const KenoGemModel &model, const KenoGemModel::Indices &indices) const {
    for (const int32_t index : indices)
        if (const KenoNumber *view = TryGetNumber(index))
            view->PlaySelectAnimation();
    UpdateSelected(model.NumSelected(), model.NumChoices());
}

KenoNumber *KenoCard::TryGetNumber(int32_t index) const {
    return index >= 0 && index < int32_t(numbers.size()) ? numbers[size_t(index)].Get() : nullptr;
}

void KenoCard::ToggleNumber(KenoGemModel &model, KenoNumber &view, int32_t index) {
    const bool wasMarked = model.IsNumberMarked(index);
    // Read before the model changes, as the count shown at the end is worked out from this old
    // value.
    const int32_t selected = model.NumSelected(), choices = model.NumChoices();
    // Missing tokens are reported before a full card, so a player with both problems hears about
    // the tokens. Unmarking passes both checks, as it needs neither a token nor room.
    if (!wasMarked && model.Tokens() < 1)
        return PlayFloatText(KenoGemModel::NO_TOKENS_TEXT_KEY);
    if (!wasMarked && selected >= choices)
        return PlayFloatText(CARD_FULL_KEY);
    if (wasMarked) {
        model.TryUnmarkNumber(index);
        view.PlayUnselectAnimation();
    } else {
        model.TryMarkNumber(index);
        view.PlaySelectAnimation();
    }
    // One is added to or taken from the old count: marking at 4 of 10 shows "5/10", and unmarking
    // shows "3/10".
    UpdateSelected(selected + (wasMarked ? -1 : 1), choices);
    // Calls a copy, so the callback may replace OnNumberToggled, for example by setting the card
    // up again, without destroying the function that is running.
    Action{OnNumberToggled}();
}

void KenoNumber::Describe(TypeDescription<KenoNumber> type) {
    using Self = KenoNumber;
    type.Base<Component>()
        .Fields<&Self::numberText, &Self::selectionCircle, &Self::backingImage, &Self::backingOddColor,
                &Self::backingEvenColor, &Self::button, &Self::animation, &Self::selectAnimationClip,
                &Self::unselectAnimationClip, &Self::previouslySelectedPip, &Self::checkmark, &Self::xMark,
                &Self::rewardTweenOrigin, &Self::tweenStartPfx>()
        .Methods<&Self::OnButtonClicked>();
}
void KenoCard::Describe(TypeDescription<KenoCard> type) {
    using Self = KenoCard;
    type.Base<Component>()
        .Fields<&Self::numbers, &Self::cardNumberText, &Self::selectedNumberText, &Self::canvasGroup>()
        .Methods<&Self::OnCardNumberButtonClick, &Self::OnSelectedNumberButtonClick>();
}
void KenoBonusRewardChestProvider::Describe(TypeDescription<KenoBonusRewardChestProvider> type) {
    using Self = KenoBonusRewardChestProvider;
    type.Base<DataAsset>()
        .Fields<&Self::chestClosed, &Self::chestOpen, &Self::chestOpenBottom, &Self::chestClosedMedium,
                &Self::chestOpenMedium, &Self::chestOpenBottomMedium, &Self::chestClosedLarge, &Self::chestOpenLarge,
                &Self::chestOpenBottomLarge>();
}
DESCRIBED_TYPE(KenoNumber, "Tarrowby.KenoNumber")
DESCRIBED_TYPE(KenoCard, "Tarrowby.KenoCard")
DESCRIBED_TYPE(KenoBonusRewardChestProvider, "Tarrowby.KenoBonusRewardChestProvider")

}
