#pragma once

#include "Engine/Rewards/RewardModel.h"
#include "Hostside/Animation/ClipPlayer.h"
#include "Hostside/Canvas/Image.h"

namespace Hostside {
class Label;
}

namespace Tarrowby {

class TextNumberTween;

// One reward of an offer of moves: its icon and quantity. The number of moves is written in sprites of digits.
class DesperateBuyUIGamePiece final : public Component {
public:
    void Initialize(const Norvex::RewardModel &reward);
    const std::optional<Norvex::RewardModel> &RewardModel() const { return rewardModel; }
    Label &QuantityLabel() const { return *quantityLabel; }
    Tarrowby::TextNumberTween &TextNumberTween() const { return *textNumberTween; }

    // A sprite tag for each digit; empty below 1.
    static std::string GetQuantityString(int32_t quantity);
    std::string GetQuantityString() const { return GetQuantityString(rewardModel ? rewardModel->Quantity : 0); }
    void SetQuantityString(int32_t quantity) const;

    // Plays a clip in which the number of moves counts up. If there is no such clip, calls onComplete at once.
    void PlayShortAddAnimation(int32_t startVal, int32_t endVal, bool useShortDBAddVfx2, Action onComplete);
    void ResetGamePiece();
    // Called by the clip of PlayShortAddAnimation.
    void TweenBonusMovesCount();
    void OnAddAnimationComplete() { std::exchange(onAnimationComplete, {})(); }

    static void Describe(TypeDescription<DesperateBuyUIGamePiece> type);

private:
    void LoadIcon(const std::string &key);
    void ShowIcon(Sprite *sprite) const;
    void ShowAmount(const Norvex::RewardModel &reward) const;
    void PlayFromStart(AnimationClip &clip) const;

    Ref<Image> image;
    Ref<Sprite> superRainbowCakeSprite;
    Ref<Label> quantityLabel;
    // May be null.
    Ref<Label> nonMoveQuantityLabel;
    Ref<Tarrowby::TextNumberTween> textNumberTween;
    float countTweenDuration = 0;
    float countTweenDurationShort = 0;
    Ref<ClipPlayer> animationComp;
    Ref<AnimationClip> initAnim;
    Ref<AnimationClip> addMoves1Anim;
    Ref<AnimationClip> addMoves2Anim;

    std::optional<Norvex::RewardModel> rewardModel;
    // Counts the requests for icons, since only the icon that was asked for last is shown.
    uint32_t iconRequest = 0;
    int32_t moveCountStartValue = 0;
    int32_t moveCountEndValue = 0;
    Action onAnimationComplete;
};

}
