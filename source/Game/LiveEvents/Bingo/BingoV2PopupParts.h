#pragma once

#include "Game/LiveEvents/Bingo/BingoV2GemModel.h"
#include "Game/Rewards/Flows/MinorRewardFlowContainer.h"
#include "Game/UI/Controls/ButtonStateController.h"

#include "Engine/Haptics/VibrationService.h"
#include "Engine/Sound/SoundDefinition.h"
#include "Hostside/Animation/ClipPlayer.h"
#include "Hostside/Drawing/ParticleSystem.h"

// What moves on the main popup of Truffle Bingo, besides its board. The popup drives all of it.
namespace Tarrowby {

// Of everything that moves there, so that closing the popup can end it.
inline constexpr std::string_view BINGO_V2_TWEEN_ID = "bingoV2Tween";

// Ends whatever plays there, and shows how this clip begins.
void RestBefore(ClipPlayer &player, const AnimationClip &clip);

// A ball that was drawn. It may carry a treat.
class BingoV2Ball final : public Component {
public:
    struct Skin {
        Ref<Sprite> sprite;
        Color textColor;
        static void Describe(TypeDescription<Skin> type);
    };

    void Setup(const BingoV2GemModel::SpinResult &spinResult, const Skin &skin);
    void SetShineActive(bool value) { shineObject->Host()->SetActive(value); }
    void PlayRewardAnimation(Action onComplete) { minorRewardFlowObject->PlayRewardAnimation(std::move(onComplete)); }

    // Places are those in the world.
    void PlayShowTween(float delay, const Vector3 &startPosition, const Vector3 &targetPosition, Action onComplete);
    void PlayGoToBingoSpaceTween(float delay, const Vector3 &targetPosition, Action onComplete);
    void PlayGoToWildMeterTween(float delay, const Vector3 &targetPosition, Action onComplete);
    void PlayShineTween();

    static void Describe(TypeDescription<BingoV2Ball> type);

private:
    Ref<Label> numberText;
    Ref<Image> ballImage, shineObject;
    Ref<MinorRewardFlowContainer> minorRewardFlowObject;
};

// The spoon that missed balls fill with gold.
class BingoV2WildMeter final : public Component {
public:
    // It moves while it is full.
    void SetFill(const BingoV2GemModel &model);
    // What remains when all full ones have been used.
    void SetFillPostUses(const BingoV2GemModel &model);
    void PlayFillAnimation(const BingoV2GemModel &model, Action onComplete);
    void Stop() { StopAllRoutines(); }
    Hostside::Button *Button() const { return button.Get(); }

    static void Describe(TypeDescription<BingoV2WildMeter> type);

private:
    static float FillOf(const BingoV2GemModel &model);
    Routine FillUp(float goal, bool isReady, Action onComplete);

    Ref<Image> meterFill;
    Ref<ClipPlayer> wildAnimation;
    Ref<AnimationClip> wildMeterFullAnimationClip, wildMeterHitAnimationClip;
    Ref<Norvex::VibrationDefinition> wildMeterHitHapticsDefinition;
    Ref<Norvex::SoundDefinition> wildMeterSFX;
    Ref<Hostside::Button> button;
};

// The lights around the points.
class BingoV2ScoreMeter final : public Component {
public:
    void SetLightAnimationPlaying(bool value);

    static void Describe(TypeDescription<BingoV2ScoreMeter> type);

private:
    Ref<ClipPlayer> lightAnimation;
    Ref<AnimationClip> lightAnimationClip;
    std::vector<Ref<Graphic>> lightOnImages;
};

// The button that draws stays pressed until the popup releases it.
class BingoV2SpinButtonStateController final : public ButtonStateController {
public:
    // DownOut: the pointer has slid off while pressing.
    enum class State : int32_t { Up, Down, DownOut };

    void SetButtonState(bool up);
    void ForceButtonDown();

    void OnPointerDown(PointerEvent &event) override;
    void OnPointerUp(PointerEvent &event) override;
    void OnPointerEnter(PointerEvent &event) override;
    void OnPointerExit(PointerEvent &event) override;

    static void Describe(TypeDescription<BingoV2SpinButtonStateController> type);

private:
    Ref<SceneObject> buttonDown, buttonUp;

    State state = State::Up;
};

class BingoV2BingoCelebrationUI final : public Component {
public:
    void PlayBingoCelebration(Action onComplete);
    void PlayComboBingoCelebration(Action onComplete);
    // Its clip lasts long enough for the coins to come, also without the servers' answer.
    void PlayBlackoutBingoCelebration(Action onComplete);
    // As before the first one.
    void Stop();

    static void Describe(TypeDescription<BingoV2BingoCelebrationUI> type);

private:
    void Play(const Ref<AnimationClip> &clip, Action onComplete);
    Routine CallAfter(float seconds, Action onComplete);

    Ref<ClipPlayer> anim;
    Ref<AnimationClip> bingoCelebrationClip, comboBingoCelebrationClip, blackoutBingoCelebrationClip;
    Ref<ParticleSystem> confettiVFX;
    Ref<Norvex::VibrationDefinition> bingoHapticsDefinition, blackoutBingoHapticsDefinition;
};

}
