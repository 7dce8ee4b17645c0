/*
 * Shows one reward on a piece of the UI and animates its count of moves. Initialize picks the
 * icon, chooses between two quantity labels and resets the animation. Icons arrive later through a
 * callback, so a shared request number decides whether a loaded sprite still counts.
 * PlayShortAddAnimation stores the range and the callback, and its clip then calls back into
 * TweenBonusMovesCount and OnAddAnimationComplete.
 */
#include "Game/Boosters/DesperateBuyUIGamePiece.h"

#include "Game/Configuration/Constants/BoosterNames.h"
#include "Game/Player/Worlds/SuperRainbowCake.h"
#include "Game/Rewards/RewardFormatter.h"
#include "Game/Rewards/RewardKeys.h"
#include "Game/UI/Sprites/ISpriteService.h"
#include "Game/UI/Text/TextNumberTween.h"

#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"

namespace Tarrowby {

void DesperateBuyUIGamePiece::Initialize(const Norvex::RewardModel &reward) {
    rewardModel = reward;
    LoadIcon(reward.Key);
    ShowAmount(reward);
    ResetGamePiece();
}

void DesperateBuyUIGamePiece::LoadIcon(const std::string &key) {
    // Raised before the early return as well, so a sprite still loading for an earlier reward
    // can't replace the cake.
    ++iconRequest;
    if (key == WendalPreGameBoosters::RAINBOW_CAKE && superRainbowCakeSprite &&
        SuperRainbowCakeHelper::IsSRCActiveInCurrentLevel())
        return ShowIcon(superRainbowCakeSprite.Get());
    // Hides the previous reward's icon while the new one loads, and for good if the key has no
    // strategy.
    ShowIcon(nullptr);
    const Norvex::IRewardStrategy *strategy = FindRewardStrategy(key);
    if (!strategy)
        return;
    // The request number is copied now and compared with the member on arrival; if LoadIcon ran
    // again in between, they differ and the sprite is dropped.
    const auto onLoaded = [this, request = iconRequest](const Ref<Sprite> &sprite) {
        if (request == iconRequest)
            ShowIcon(sprite.Get());
    };
    const WeakReference icon = strategy->GetAsset(RewardAssetKeys::ICON);
    if (const auto load = Norvex::ServiceRef<ISpriteService>()->TryLoadSprite(icon, true))
        load->WithValue({this, onLoaded});
}

// Hides the image if there is no sprite, since it would be a white square.
void DesperateBuyUIGamePiece::ShowIcon(Sprite *sprite) const {
    image->SetSprite(sprite);
    image->SetEnabled(sprite != nullptr);
}

void DesperateBuyUIGamePiece::ShowAmount(const Norvex::RewardModel &reward) const {
    const bool isMoves = reward.Key == WendalKeepPlayingBoosters::DB_PLUS_X_MOVES;
    quantityLabel->Host()->SetActive(isMoves);
    if (isMoves)
        SetQuantityString(reward.Quantity);
    if (!nonMoveQuantityLabel)
        return;
    // A single item that isn't moves shows no number: a quantity of 1 hides both labels, 3 shows
    // this one.
    nonMoveQuantityLabel->Host()->SetActive(!isMoves && reward.Quantity > 1);
    nonMoveQuantityLabel->SetText(RewardFormatter::GetRewardAmount(reward, true, false));
}

std::string DesperateBuyUIGamePiece::GetQuantityString(int32_t quantity) {
    std::string tags;
    // 15 gives the sprites with index 1 and 5. Numbers below 1 are left out, since a minus sign
    // would give the index -3.
    for (const char digit : quantity > 0 ? ToText(quantity) : "")
        tags += Format("<sprite index={0}>", digit - '0');
    return tags;
}

void DesperateBuyUIGamePiece::SetQuantityString(int32_t quantity) const {
    quantityLabel->SetText(GetQuantityString(quantity));
}

// --- Animations ---

void DesperateBuyUIGamePiece::ResetGamePiece() {
    // Drops a waiting callback without calling it.
    onAnimationComplete = {};
    textNumberTween->SetDuration(countTweenDuration);
    if (animationComp && initAnim)
        PlayFromStart(*initAnim);
}

void DesperateBuyUIGamePiece::PlayShortAddAnimation(int32_t startVal, int32_t endVal, bool useShortDBAddVfx2,
                                                    Action onComplete) {
    // addMoves1Anim is needed even if the second clip is asked for, since it is the fallback.
    if (!animationComp || !addMoves1Anim)
        return onComplete();
    // Kept in members because the clip calls TweenBonusMovesCount without arguments.
    moveCountStartValue = startVal;
    moveCountEndValue = endVal;
    // Stays in force until ResetGamePiece restores the usual duration.
    textNumberTween->SetDuration(countTweenDurationShort);
    SetQuantityString(startVal);
    onAnimationComplete = std::move(onComplete);
    PlayFromStart(useShortDBAddVfx2 && addMoves2Anim ? *addMoves2Anim : *addMoves1Anim);
}

void DesperateBuyUIGamePiece::PlayFromStart(AnimationClip &clip) const {
    // Stopping first lets a clip that is already running start over.
    animationComp->Stop();
    animationComp->Play(animationComp->AddClip(&clip)->Name());
}

void DesperateBuyUIGamePiece::TweenBonusMovesCount() {
    textNumberTween->TweenSprite(moveCountStartValue, moveCountEndValue);
}

void DesperateBuyUIGamePiece::Describe(TypeDescription<DesperateBuyUIGamePiece> type) {
    using Self = DesperateBuyUIGamePiece;
    type.Base<Component>()
        .Fields<&Self::image, &Self::superRainbowCakeSprite>()
        .Field<&Self::quantityLabel>("QuantityLabel")
        .Fields<&Self::nonMoveQuantityLabel, &Self::textNumberTween, &Self::countTweenDuration,
                &Self::countTweenDurationShort, &Self::animationComp, &Self::initAnim, &Self::addMoves1Anim,
                &Self::addMoves2Anim>()
        .Methods<&Self::TweenBonusMovesCount, &Self::OnAddAnimationComplete>();
}
DESCRIBED_TYPE(DesperateBuyUIGamePiece, "Tarrowby.DesperateBuyUIGamePiece")

}
