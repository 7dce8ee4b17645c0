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

// The fruit on the harvest's tree: it buds, ripens and flies into the bar, as the tree's clips ask for it, and always
// swings and glints a little. Each of the slots on the tree shows one to four of them, and one slot may have a golden
// one. When a harvest has completed a task, this also shows what that has made, and what the golden fruit has brought.
//
// It knows nothing of the event. The rewards have been paid by then, so all of this may be broken off at any moment.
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
        // Its own: each slot is at another moment of its growth.
        Ref<Material> material;
        // In seconds.
        float rotTimer = 0, lightwipeTimer = 0;
        // In degrees.
        float rotationAdd = 0;
        // On the tree.
        Vector3 originPosition;
        Vector3 scaleAdd, squashAdd, scaleOffset;

        static void Describe(TypeDescription<Apple> type);
    };

    // In each harvest.
    int32_t numApples = 0;

    // At once.
    void setAppleStateHard(bool isGold, AppleState appleState);
    // Spreads them over the slots.
    void populateApples(int32_t appleCount, bool isGold);
    // How far they have come on the way from a bud to a fruit, from 0 to 1.
    void Swell(float part) const;
    // Ends everything that moves, and puts it back.
    void StopAnimations();

    void SproutApples(bool isGold) { StartRoutine(sproutApplesCO(isGold)); }
    void RipenApples(bool isGold) { StartRoutine(ripenApplesCO(isGold)); }
    void CollectApples();
    // What the harvest has brought. Without a completed task that can only be the golden fruit.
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

    // Sideways and upwards, over the way there.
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

    // How far it has come at this part of the time.
    float Eased(float part) const;
    static Vector3 OnTheWay(const Vector3 &from, const Vector3 &to, float eased, const Arc &arc);
    // Where the other one is, as seen from the parent of the first. Looked up anew in each frame: the screen may turn.
    static Vector3 PlaceOf(const Transform &other, const Transform &seenFrom);
    static RectTransform *Spawn(const Ref<RectTransform> &effect, const Transform &at, Transform *parent,
                                bool isBehind = false);

    std::vector<Apple> apples;
    float appleRotationMax = 8, appleRotationWeight = 1, appleRotLoopTime = 3, appleLightWipeTime = 5;
    // By the number of fruit in a slot.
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

    // Templates, which end by themselves, and what lives of the last one.
    Ref<RectTransform> particles_goldAppleCharge, particles_UIBar_Red, particles_GoldApple;
    Ref<RectTransform> particles_GoldAppleSpawned;

    // Follows another object's scale, and turns against it.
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

    // --- What a harvest has brought ---

    float rewardTweenTime = 0.7f, rewardFinalTweenTime = 1.5f, rewardWaitTime = 1;
    // Into the showing: when it begins to fade, and when the rewards come out.
    float rewardRevealDelay = 3, rewardImageSpawnDelay = 3;
    float rewardTargetScale = 1.3f;
    float goldAppleAwardRevealTime = 4, rewardNewFadeInTime = 1;
    AnimationCurve rewardScaleCurve, rewardSquashCurve, rewardRotationCurve;
    AnimationCurve rewardXOffsetCurve, rewardYOffsetCurve, rewardFinalXOffsetCurve, rewardFinalYOffsetCurve;
    // The picture that flies, and where it belongs.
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
