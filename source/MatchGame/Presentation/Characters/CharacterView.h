#pragma once

#include "MatchGame/Board/Directions.h"
#include "MatchGame/Board/ViewTypes.h"

#include "Engine/UI/Views/AnimatorView.h"

#include <optional>

namespace Hostside {
class SortingGroup;
class Sprite;
class SpriteRenderer;
}
namespace Norvex {
class SoundDefinition;
class TriggeredStateExitBehavior;
}

namespace MatchGame {

class CharacterViewTap;
class EffectorDefinition;
class GenericTapDetector;

// A character that lives on a block (see BlockView::characterView). Between commands it idles, looks towards taps, and
// reacts when it is tapped itself. It never uses the board's random numbers.
//
// The eyes are moved by the animator's parameters "eye_x" and "eye_y". Callers can wait for the end of an animation
// only if its animator state has a TriggeredStateExitBehavior whose `trigger` is the animation's parameter.
class CharacterView final : public Norvex::AnimatorView {
public:
    using Parameter = Norvex::AnimatorViewParameter;
    struct BoardEffect {
        // The effect is fired each time that the animator leaves the state to which this parameter leads.
        Ref<Parameter> animationParameter;
        Ref<EffectorDefinition> boardEffect;
        static void Describe(TypeDescription<BoardEffect> type);
    };

    // In seconds. The eyes stay on a tapped point for EYE_LOOK_TIME. They stay for EYE_LOOK_TIME_SHORT after
    // LookDirection, and when the subject of LookAtSubject has gone. Turning takes them EYE_MOVE_TIME.
    static constexpr float EYE_LOOK_TIME = 1;
    static constexpr float EYE_LOOK_TIME_SHORT = 0.25f;
    static constexpr float EYE_MOVE_TIME = 0.14f;

    CharacterView();
    ~CharacterView() override;

    // Calls onComplete once, when the parameter's state has been left; at once if there is no such state.
    void TriggerCharacterAnimation(const Parameter &param, const Action &onComplete = {});
    void SetCharacterParam(const Parameter &param, const Norvex::AnimatorValue &value);
    // Calls back each time that the animator leaves the state to which `param` leads. Returns false if it can't tell.
    bool SetAnimationCallback(const Parameter &param, const Action &callback);
    void IdleLoopEnable(bool enable) { idleLoopEnabled = enable; }
    void SetCharacterContainedBlock(Hostside::Sprite *sprite);
    const std::vector<BoardEffect> &BoardEffects() const { return boardEffects; }

    // Turns the eyes at once, in a direction on the board, however the character is turned.
    void LookAt(const Vector2 &look);
    // Turns the eyes in a short movement.
    void StartLerpLook(const Vector2 &target);
    // Follows the subject with the eyes, and ignores others as long as it exists.
    void LookAtSubject(Norvex::View &subject);
    void LookDirection(Directions::Key direction);

    static void Describe(TypeDescription<CharacterView> type);

protected:
    void OnCreated() override;
    void OnUpdate() override;
    void OnDestroyed() override;

private:
    struct IdleBreak {
        Ref<Parameter> animationParameter;
        int32_t minRepeats = 2;
        int32_t maxRepeats = 4;
        static void Describe(TypeDescription<IdleBreak> type);
    };
    struct LookDirectionAnim {
        Ref<Parameter> animationParameter;
        Directions::Key direction = Directions::Key::None;
        static void Describe(TypeDescription<LookDirectionAnim> type);
    };
    // A parameter that switches itself back after `time` seconds. With cycle it goes on and off for ever.
    struct SelfToggleAnim {
        Ref<Parameter> animationParameter;
        float time = 0;
        bool cycle = false;
        float remainingTime = 0;
        bool isSet = false;
        static void Describe(TypeDescription<SelfToggleAnim> type);
    };
    struct SoundMapping {
        Ref<Parameter> animationParameter;
        Ref<Norvex::SoundDefinition> soundEffect;
        float randomChance = 1;
        static void Describe(TypeDescription<SoundMapping> type);
    };
    struct EyeMovement {
        Vector2 target;
        float elapsed = 0;
    };

    void ApplyAnimation(const Parameter &param, const Norvex::AnimatorValue &value = {});
    void ApplySelfToggles(const Parameter &param, bool isSet);
    void PlaySounds(const Parameter &param) const;
    Norvex::TriggeredStateExitBehavior *FindState(const Parameter &param) const;

    const IdleBreak &CurrentIdleBreak() const { return idleBreaks[idleBreakIndex]; }
    void IdleLoop(float deltaTime);
    void SelectIdleBreak();
    void SelfToggleLoop(float deltaTime);

    void Look(const Vector2 &target, float seconds);
    Vector2 ChangeLookBasedOnOrientation(const Vector2 &look) const;
    void LerpLook(float deltaTime);
    void EyeMonitorLoop(float deltaTime);

    void ListenToTaps();
    void OnSelfTap(const Ref<Norvex::View> &tapped);
    void OnSelfTapComplete();
    void OnAnyTap(const Vector3 &position);

    // The name of the animator state from which idleBreaks start, idleMinS to idleMaxS seconds after the last
    // animation.
    Ref<Parameter> idle;
    float idleMinS = 2;
    float idleMaxS = 4;
    std::vector<IdleBreak> idleBreaks;
    bool idleLoopOnAwake = true;
    // While this plays, the sorting group has tapSortingOrder.
    Ref<Parameter> tapAnimation;
    Ref<Hostside::SortingGroup> tapSortingGroup;
    int32_t tapSortingOrder = 0;
    std::vector<LookDirectionAnim> lookDirectionAnims;
    std::vector<SelfToggleAnim> selfToggleAnims;
    std::vector<BoardEffect> boardEffects;
    std::vector<SoundMapping> soundList;
    // The way the character is turned on the board. Only used to make its eyes look in the right direction.
    Directions::Key orientation = Directions::Key::N;
    bool hasEyes = true;
    Ref<Hostside::SpriteRenderer> subBlockSprite;

    bool idleLoopEnabled = false;
    float nextIdleBreak = 0;
    float elapsedIdleTime = 0;
    int32_t idleBreakIndex = 0;
    int32_t idleBreakRepeat = 0;

    bool looking = false;
    float lookTime = 0;
    Ref<Norvex::View> lookSubject;
    // Where the eyes looked after their last movement.
    Vector2 lastLook;
    std::optional<EyeMovement> eyeMovement;

    std::unique_ptr<CharacterViewTap> viewTap;
    std::unique_ptr<GenericTapDetector> eyeTapLocator;
    // The sorting group's usual order, while the tap animation plays.
    std::optional<int32_t> prevSortingOrder;
};

}
