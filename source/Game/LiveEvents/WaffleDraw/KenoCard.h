#pragma once

#include "Game/LiveEvents/WaffleDraw/KenoGemModel.h"

#include "Hostside/Animation/ClipPlayer.h"
#include "Hostside/Canvas/CanvasGroup.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/Canvas/Selectable.h"
#include "Hostside/Drawing/ParticleSystem.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

// One number on a card. The player sees it as a pocket of a waffle.
class KenoNumber final : public Component {
public:
    // 'number' is the one that the player sees. Without onClick, he can't tap it.
    void Setup(int32_t number, bool isSelected, bool wasPreviouslySelected, bool isJackpotNumber, Action onClick = {});
    void PlaySelectAnimation() const { Fill(0, selectAnimationClip); }
    void PlayUnselectAnimation() const { Fill(1, unselectAnimationClip); }
    void OnButtonClicked() { Action{clicked}(); }

    // The position from which a treat flies out.
    Transform *RewardTweenOrigin() const { return rewardTweenOrigin.Get(); }
    ParticleSystem *TweenStartPfx() const { return tweenStartPfx.Get(); }

    static void Describe(TypeDescription<KenoNumber> type);

private:
    void Fill(float from, const Ref<AnimationClip> &clip) const;

    Ref<Label> numberText;
    // Drawn in full if the number is marked, otherwise not at all.
    Ref<Image> selectionCircle;
    Ref<Image> backingImage;
    Color backingOddColor, backingEvenColor;
    Ref<Button> button;
    Ref<ClipPlayer> animation;
    Ref<AnimationClip> selectAnimationClip, unselectAnimationClip;
    // Shown if the number was marked on an earlier card.
    Ref<SceneObject> previouslySelectedPip;
    // For a drawn number: whether it was marked or missed.
    Ref<SceneObject> checkmark, xMark;
    Ref<Transform> rewardTweenOrigin;
    Ref<ParticleSystem> tweenStartPfx;

    Action clicked;
};

// A waffle: the one that the player fills, or one that was handed in.
class KenoCard final : public Component {
public:
    static constexpr std::string_view CARD_NUMBER_KEY = "voridizevur_cardNumber";
    static constexpr std::string_view CARD_FULL_KEY = "voridizevur_errorMessage_4";

    // The callbacks of the card's buttons. Each setup replaces them.
    Action OnNumberToggled, OnCardNumberButton, OnSelectedNumberButton;
    // Tells the player why a tap was refused.
    Delegate<void(std::string_view textKey)> PlayFloatText;

    void Setup(KenoGemModel &model, Action onNumberToggled, Action onCardNumberButton, Action onSelectedNumberButton,
               Delegate<void(std::string_view textKey)> playFloatText, bool allowInput);
    void SetupScored(const KenoGemModel &model, const KenoGemModel::ScoredCard &scoredCard);
    void UpdateSelected(int32_t numSelected, int32_t numChoices) const;
    void DisableInput() const { canvasGroup->SetBlocksRaycasts(false); }
    // Shows marks that the model has already made.
    void MarkNumbers(const KenoGemModel &model, const KenoGemModel::Indices &indices) const;
    // Null for an index that isn't there.
    KenoNumber *TryGetNumber(int32_t index) const;

    // Called by the two texts above the pockets, which can be tapped.
    void OnCardNumberButtonClick() { Action{OnCardNumberButton}(); }
    void OnSelectedNumberButtonClick() { Action{OnSelectedNumberButton}(); }

    static void Describe(TypeDescription<KenoCard> type);

private:
    void ToggleNumber(KenoGemModel &model, KenoNumber &view, int32_t index);
    void ShowCardNumber(int32_t number) const;

    std::vector<Ref<KenoNumber>> numbers;
    Ref<Label> cardNumberText, selectedNumberText;
    Ref<CanvasGroup> canvasGroup;
};

// The pictures of the box in which treats are kept. The box has three sizes.
class KenoBonusRewardChestProvider final : public DataAsset {
public:
    using Size = KenoGemModel::RewardChestSize;

    Sprite *GetChestClosedSprite(Size size) const { return Of(size, chestClosed, chestClosedMedium, chestClosedLarge); }
    Sprite *GetChestOpenSprite(Size size) const { return Of(size, chestOpen, chestOpenMedium, chestOpenLarge); }
    Sprite *GetChestOpenBottomSprite(Size size) const {
        return Of(size, chestOpenBottom, chestOpenBottomMedium, chestOpenBottomLarge);
    }

    static void Describe(TypeDescription<KenoBonusRewardChestProvider> type);

private:
    static Sprite *Of(Size size, const Ref<Sprite> &normal, const Ref<Sprite> &medium, const Ref<Sprite> &large) {
        return (size == Size::Medium ? medium : size == Size::Large ? large : normal).Get();
    }

    Ref<Sprite> chestClosed, chestOpen, chestOpenBottom;
    Ref<Sprite> chestClosedMedium, chestOpenMedium, chestOpenBottomMedium;
    Ref<Sprite> chestClosedLarge, chestOpenLarge, chestOpenBottomLarge;
};

}
