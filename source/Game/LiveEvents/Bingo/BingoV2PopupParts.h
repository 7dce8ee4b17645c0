#pragma once

#include "Game/LiveEvents/Bingo/BingoV2GemModel.h"
#include "Game/Rewards/Flows/MinorRewardFlowContainer.h"
#include "Game/UI/Controls/ButtonStateController.h"

#include "Engine/Haptics/VibrationService.h"
#include "Engine/Sound/SoundDefinition.h"
#include "Hostside/Animation/ClipPlayer.h"
#include "Hostside/Drawing/ParticleSystem.h"

// The moving parts of Truffle Bingo's main popup, besides its board. The popup controls them.
namespace Tarrowby {

// The id of all tweens in the main popup, so that closing it can end them.
inline constexpr std::string_view BINGO_V2_TWEEN_ID = "bingoV2Tween";

// Stops the ClipPlayer, and shows the first frame of this clip.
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

    // Positions are world positions.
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

// A spoon that fills with gold when drawn balls mark no space of the card.
class BingoV2WildMeter final : public Component {
public:
    // Shows how full the event's wild meter is. A full meter is animated.
    void SetFill(const BingoV2GemModel &model);
    // Shows the meter without its full charges: only what was collected beyond them.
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

// The lights around the score.
class BingoV2ScoreMeter final : public Component {
public:
    void SetLightAnimationPlaying(bool value);

    static void Describe(TypeDescription<BingoV2ScoreMeter> type);

private:
    Ref<ClipPlayer> lightAnimation;
    Ref<AnimationClip> lightAnimationClip;
    std::vector<Ref<Graphic>> lightOnImages;
};

// The button that draws balls. It stays pressed until the popup releases it.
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
    // Celebrates a full card, then calls back to show the coins. The clip must last longer than three seconds: the
    // coins may take that long if the servers don't answer.
    void PlayBlackoutBingoCelebration(Action onComplete);
    // Shows the state before any celebration.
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
