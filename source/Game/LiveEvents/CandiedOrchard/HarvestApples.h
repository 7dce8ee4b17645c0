#pragma once

#include "Foundation/Curve.h"
#include "Hostside/Canvas/Image.h"

namespace Hostside {
class Animator;
class Label;
class TrailRenderer;
}

namespace Tarrowby {

class CTRL_animatorAnimEvents;
class CTRL_TreeAnimEvents;
class CTRL_UIReact;
class HarvestFestivalUIController;

// Animates the fruit on the harvest's tree and, after a harvest, the rewards. These have already been paid, so the
// animations may be stopped at any moment.
class CTRL_HF_Apples final : public Component {
public:
    enum class AppleState : int32_t { Off, Sprouted, Ripened };

    struct Apple {
        Ref<Image> image;

        int32_t numApples = 0;
        bool isGold = false;
        float squash = 0;
        Ref<RectTransform> rectTransform;
        Ref<TrailRenderer> trailRenderer;
        // Each slot has a material of its own, since each is at another stage of its growth.
        Ref<Material> material;
        // In seconds.
        float rotTimer = 0, lightwipeTimer = 0;
        // In degrees.
        float rotationAdd = 0;
        // The position on the tree.
        Vector3 originPosition;
        Vector3 scaleAdd, squashAdd, scaleOffset;

        static void Describe(TypeDescription<Apple> type);
    };

    // The number of pieces of fruit in one harvest.
    int32_t numApples = 0;

    // Shows this state at once, without an animation.
    void setAppleStateHard(bool isGold, AppleState appleState);
    // Spreads the fruit over the slots.
    void populateApples(int32_t appleCount, bool isGold);
    // Shows how far the buds have grown into fruit, from 0 to 1.
    void Swell(float part) const;
    // Stops all animations, and puts everything back.
    void StopAnimations();

    void SproutApples(bool isGold) { StartRoutine(sproutApplesCO(isGold)); }
    void RipenApples(bool isGold) { StartRoutine(ripenApplesCO(isGold)); }
    void CollectApples();
    // Shows the rewards of a completed task, if there is one, and then those of the golden fruit.
    void startReward(bool hasRewardStandard);

    static void Describe(TypeDescription<CTRL_HF_Apples> type);

protected:
    void OnCreated() override { initializeVariables(); }

private:
    static constexpr std::string_view REWARDTEXTON_ANIM_TRIGGER = "rewardText_On";
    static constexpr std::string_view REWARDTEXTOFF_ANIM_TRIGGER = "rewardText_Off";
    static constexpr std::string_view REWARDTEXTGOLDON_ANIM_TRIGGER = "rewardTextGold_On";
    static constexpr std::string_view REWARDTEXTGOLDOFF_ANIM_TRIGGER = "rewardTextGold_Off";
    static constexpr std::string_view WATERCANAPPEAR_ANIM_TRIGGER = "waterCan_Appear";

    // How far a flight bends sideways and upwards.
    struct Arc {
        const AnimationCurve &x, &y;
        float height = 1;
    };

    void OnUpdate() override;
    void initializeVariables();
    void trackTransform();
    void loopAppleRotation(Apple &apple) const;
    static void evaluateAppleSquash(Apple &apple);
    void loopAppleLightWipes(Apple &apple) const;

    void resetAppleCounts();
    void tallyActiveApples();
    void updateDebugText() const;
    void SetLook(Apple &apple);
    void SetGrowth(const Apple &apple, float bud, float fruit, float glow, const Color &color) const;
    void handleGoldRayParticles(int32_t index);
    static void TryDestroyRectTransformGO(const Ref<RectTransform> &rect);

    Routine sproutApplesCO(bool isGold);
    Routine sproutSingleAppleCO(size_t index);
    Routine ripenApplesCO(bool isGold);
    Routine ripenSingleAppleCO(size_t index);
    Routine collectApplesCO();
    Routine collectSingleApple(size_t index);

    Routine rewardStandardCO();
    Routine rewardRevealStandardCO();
    Routine tweenRewardOffStandardCO();
    Routine rewardGoldAppleCO();
    Routine rewardRevealGoldCO();
    Routine tweenRewardOffGoldCO();
    void EndRewards();
    void Trigger(std::string_view name) const;

    // How much of a flight's way is covered after this part of its time, both from 0 to 1.
    float Eased(float part) const;
    static Vector3 OnTheWay(const Vector3 &from, const Vector3 &to, float eased, const Arc &arc);
    // The position of 'other' in the coordinates of seenFrom's parent. Looked up in each frame, since the screen may
    // turn.
    static Vector3 PlaceOf(const Transform &other, const Transform &seenFrom);
    static RectTransform *Spawn(const Ref<RectTransform> &effect, const Transform &at, Transform *parent,
                                bool isBehind = false);

    std::vector<Apple> apples;
    float appleRotationMax = 8, appleRotationWeight = 1, appleRotLoopTime = 3, appleLightWipeTime = 5;
    // The scale for one piece of fruit in a slot, for two, and so on.
    std::vector<Vector3> appleScaleOffsets;
    AnimationCurve appleRotCurve, appleLightWipeCurve;
    int32_t numAppleSprites = 0;
    bool treeIsGold = false;
    int32_t goldAppleIndex = 0;
    AnimationCurve appleRevealCurve, rimGlowCurve;
    Color sproutColor, sproutColor_Gold, ripenColor, ripenColor_Gold;
    float appleSproutRot = 30, appleSproutTime = 0.6f, appleSproutDelay = 0.1f, appleRipenTime = 0.7f;
    float appleTweenTime = 0.7f, appleTweenDelay = 0.08f, appleTrailTime = 0.2f;
    Ref<RectTransform> appleTweenTarget;
    AnimationCurve appleTweenCurve, appleTweenPosX_Add, appleTweenPosY_Add, appleTweenScale;
    Ref<Material> appleMat, appleGoldMat;
    std::vector<Ref<Texture>> appleBudTextures, appleTextures;
    Ref<Texture> goldAppleBudTexture, goldAppleTexture;

    std::string appleLightWipePanProp = "_Lightwipe_Pan";
    std::string appleReveal01Prop = "_radialReveal_01", appleReveal02Prop = "_radialReveal_02";
    std::string appleRevealFinalProp = "_radialReveal_Final";
    std::string rimGlowValProp = "_RimGlow_Val", rimGlowColorProp = "_RimGlow_Color";
    std::string mainTexAProp = "_MainTex_A", mainTexBProp = "_MainTex_B";

    // Templates of effects. particles_GoldAppleSpawned is the current copy of particles_GoldApple.
    Ref<RectTransform> particles_goldAppleCharge, particles_UIBar_Red, particles_GoldApple;
    Ref<RectTransform> particles_GoldAppleSpawned;

    // targetRectTransform takes sourceTransform's scale with x and y exchanged, and the opposite of its rotation.
    Ref<Transform> sourceTransform;
    Ref<RectTransform> targetRectTransform;
    Vector3 targetScale;
    float rotateOffset = 0;
    Vector3 scaleOffset;
    float posTrackingWeight = 1;

    Ref<CTRL_UIReact> progBarReact;
    Ref<Animator> treeAnimator, rootAnimator;
    Ref<CTRL_TreeAnimEvents> treeController;
    Ref<HarvestFestivalUIController> HF_UI_Ctrl;
    Ref<CTRL_animatorAnimEvents> animEventsCtrl;
    Ref<Label> numApplesText;

    // --- Rewards of a harvest ---

    float rewardTweenTime = 0.7f, rewardFinalTweenTime = 1.5f, rewardWaitTime = 1;
    // In seconds. After rewardRevealDelay the picture begins to fade, after rewardImageSpawnDelay the rewards come out.
    float rewardRevealDelay = 3, rewardImageSpawnDelay = 3;
    float rewardTargetScale = 1.3f;
    float goldAppleAwardRevealTime = 4, rewardNewFadeInTime = 1;
    AnimationCurve rewardScaleCurve, rewardSquashCurve, rewardRotationCurve;
    AnimationCurve rewardXOffsetCurve, rewardYOffsetCurve, rewardFinalXOffsetCurve, rewardFinalYOffsetCurve;
    // The picture that flies to the middle, and the one that stands beside the bar before and after.
    Ref<RectTransform> rewardGoalImage, rewardGoalImage_Decoy;
    Ref<RectTransform> particleInstanceLayer;
    bool rewardSpawned = false;
    Ref<RectTransform> particles_StandardApple, particles_StandardAppleSpawned;
    Ref<RectTransform> particles_rewardGoldCharge, particles_rewardGoldBurst;
    Ref<RectTransform> particles_rewardStandardCharge, particles_rewardStandardBurst;
    Ref<RectTransform> tweenTarget_Center;
    Ref<Image> screenOverlayPanel_Standard, screenOverlayPanel_Gold;
};

}
