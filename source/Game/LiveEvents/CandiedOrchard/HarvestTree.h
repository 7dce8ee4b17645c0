#pragma once

#include "Foundation/Curve.h"
#include "Hostside/Canvas/Image.h"

namespace Hostside {
class Animator;
class ParticleSystem;
}

namespace Tarrowby {

class CTRL_HF_Apples;

// Connects the harvest's popup with its tree: the popup sets the tree's look, the popup's clips start the tree's
// animations, and signals tell the popup when an animation is over.
class CTRL_animatorAnimEvents final : public Component {
public:
    static constexpr std::string_view RIPEN_ANIM_TRIGGER = "Ripen";
    static constexpr std::string_view COLLECT_ANIM_TRIGGER = "Collect";

    Signal<CTRL_animatorAnimEvents> OnSproutComplete;
    Signal<CTRL_animatorAnimEvents> OnRewardFlowComplete;

    // Whether the harvest has completed a task, and whether that was the last task.
    bool HasHarvestReward = false;
    bool FinalReward = false;
    // The pastries that this task and the next one make.
    Ref<Sprite> currentGoalTexture, nextGoalTexture;
    // The goal's picture that flies, and the one that stands beside the bar before and after the flight.
    Ref<Image> harvestGoalImage, harvestGoalImage_Decoy;

    // appleState is an AppleState; any other value leaves the tree as it looks.
    void SetState(int32_t appleCount, int32_t appleState, bool hasBonus, bool isFTUE);
    // Shows how far the buds have ripened, from 0 to 1.
    void SetRipeness(float part) const;
    void SetGoalImage(bool isCurrent);
    void startReward();
    void StopAnimations();

    // --- Called by clips ---

    void SetAnimTrigger(std::string_view trigger);
    void setAnimTriggerInt(int32_t id);
    void spawnParticles(int32_t index);
    void SproutAnimComplete() { OnSproutComplete.Raise(); }
    void RewardFlowComplete() { OnRewardFlowComplete.Raise(); }

    static void Describe(TypeDescription<CTRL_animatorAnimEvents> type);

private:
    Ref<Animator> targetAnimator;
    // The name of the animator's parameter that tells whether there is a golden fruit.
    std::string animBoolProp;
    Ref<CTRL_HF_Apples> appleController;
    std::vector<Ref<RectTransform>> particleEffects, particleSpawnPoints;
    bool hasBonusReward = false;
};

// Controls the light and the sparks of the tree. Clips of the tree's animator also call this class to animate the
// fruit.
class CTRL_TreeAnimEvents final : public Component {
public:
    enum class TreeFXState : int32_t { Idle, Sprout, Sprout_Gold, Ripen, Ripen_Gold, Collect, Collect_Gold };
    enum class PFXType : int32_t { Sprout, SproutCharge, Sprout_Gold, SproutCharge_Gold, Ripen, Ripen_Gold };

    struct FXAssets {
        Ref<ParticleSystem> lightRaysParticles_Main, lightRaysParticles_Impact;
        Ref<RectTransform> sprout_Burst, sproutCharge_Burst, sproutGold_Burst, sproutChargeGold_Burst;
        Ref<RectTransform> ripen_Burst, ripenGold_Burst;
        Ref<Material> treeMaterial;
        std::string rimGlowValue_Param = "_Rimlight_Val";
        std::string rimGlowColor_Param = "_RimLight_Color";
        // The parents of the effects behind the tree, and of those before it.
        Ref<RectTransform> parTrans_Back, parTrans_Front;

        static void Describe(TypeDescription<FXAssets> type);
    };
    struct FXData {
        // The number of light rays per second.
        float particleRate_Main = 0, particleRate_Impact = 0;
        // Each light ray has a colour between these two.
        Color particleColor_A{1, 0.92156863f, 0.015686275f}, particleColor_B{1, 0, 0};
        float rimGlowValue = 0;
        Color rimGlowColor{1, 0.92156863f, 0.015686275f};
        // The duration of the change to this FXData, in seconds.
        float transitionTime_particlesMain = 1;
        AnimationCurve particularTransitionCurve = AnimationCurve::Linear(0, 0, 1, 1);
        AnimationCurve shaderColorCurve = AnimationCurve::Linear(0, 0, 1, 1);
        AnimationCurve shaderValueCurve = AnimationCurve::Linear(0, 0, 1, 1);

        static void Describe(TypeDescription<FXData> type);
    };
    struct FXStates {
        FXData idle, sprout, sprout_Gold, ripen, ripenGold, collect, collect_Gold;

        static void Describe(TypeDescription<FXStates> type);
    };
    FXStates fxStates;

    void hardSetFXState(const FXData &data);
    Routine transitionTreeToState(TreeFXState targetState);

    // --- Called by clips ---

    void sproutApples(bool isGold);
    void ripenApples(bool isGold);
    void collectApples();
    void spawnParticles(PFXType fxType);
    void resetFXIdle() { StartRoutine(transitionTreeToState(TreeFXState::Idle)); }

    static void Describe(TypeDescription<CTRL_TreeAnimEvents> type);

protected:
    void OnStart() override;

private:
    void initializeIdleState();

    Ref<Animator> animator;
    Ref<CTRL_HF_Apples> appleController;
    FXAssets fxAssets;
    // The look after the last completed change.
    FXData curFXData;
};

}
