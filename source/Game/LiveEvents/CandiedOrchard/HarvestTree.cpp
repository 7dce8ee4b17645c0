/*
 * Drives the look of the harvest tree through two components that act on the same kind of fruit
 * controller. The first takes the fruit count, ripeness, goal picture and triggers, and hands them
 * to the fruit, the goal images and an animator. The second blends the light rays and the rim glow
 * from one look to the next, and lets the tree's clips move the fruit and spawn bursts. SetState
 * has to come before SetAnimTrigger, because it stores the golden flag that goes to the animator
 * with the trigger.
 */
#include "Game/LiveEvents/CandiedOrchard/HarvestTree.h"

#include "Game/LiveEvents/CandiedOrchard/HarvestApples.h"

#include "Foundation/Describe.h"
#include "Hostside/Animation/Animator.h"
#include "Hostside/Drawing/ParticleSystem.h"
#include "Hostside/Frames/FrameTime.h"
#include "Hostside/Scene/Instantiate.h"

namespace Tarrowby {

// --- Called by the popup ---

void CTRL_animatorAnimEvents::SetState(int32_t appleCount, int32_t appleState, bool hasBonus, bool isFTUE) {
    // The count and the golden flag are stored even when appleState is out of range, so a caller
    // can pass -1 to update both without changing how the fruit looks. The count is set first, so
    // that it is already in place when the look is applied.
    appleController->numApples = appleCount;
    hasBonusReward = hasBonus;
    // The decoy is only ever switched on here; a later call without isFTUE doesn't hide it again.
    if (isFTUE)
        harvestGoalImage_Decoy->SetEnabled(true);
    if (appleState >= 0 && appleState <= int32_t(CTRL_HF_Apples::AppleState::Ripened))
        appleController->setAppleStateHard(hasBonusReward, CTRL_HF_Apples::AppleState(appleState));
}

void CTRL_animatorAnimEvents::SetRipeness(float part) const { appleController->Swell(part); }

// Both pictures change together, so that the flying goal and the one beside the bar show the same
// pastry when one takes the other's place.
void CTRL_animatorAnimEvents::SetGoalImage(bool isCurrent) {
    for (const Ref<Image> &goal : {harvestGoalImage, harvestGoalImage_Decoy})
        goal->SetSprite((isCurrent ? currentGoalTexture : nextGoalTexture).Get());
}

// HasHarvestReward is read at the moment of the call, so it must be set before the reward starts.
void CTRL_animatorAnimEvents::startReward() { appleController->startReward(HasHarvestReward); }
void CTRL_animatorAnimEvents::StopAnimations() { appleController->StopAnimations(); }

// The flag from the last SetState goes along with each trigger, so that the animator doesn't
// choose its transition by the flag of an earlier harvest.
void CTRL_animatorAnimEvents::SetAnimTrigger(std::string_view trigger) {
    targetAnimator->SetBool(animBoolProp, hasBonusReward);
    targetAnimator->SetTrigger(trigger);
}
// Takes the hash of a trigger's name instead of the name. The golden parameter keeps the value it
// had before.
void CTRL_animatorAnimEvents::setAnimTriggerInt(int32_t id) { targetAnimator->SetTrigger(NameHash(id)); }

// The two lists run in parallel: effect 2 appears at spawn point 2. An index beyond either list
// throws, and so does a negative one, which becomes a huge size_t.
void CTRL_animatorAnimEvents::spawnParticles(int32_t index) {
    Instantiate(particleEffects.at(size_t(index)), particleSpawnPoints.at(size_t(index)).Get());
}

// --- The tree's light ---

void CTRL_TreeAnimEvents::OnStart() {
    // Changes to most looks use this animator, so they can't run before OnStart.
    animator = GetComponent<Animator>();
    initializeIdleState();
}

void CTRL_TreeAnimEvents::initializeIdleState() {
    curFXData = fxStates.idle;
    hardSetFXState(fxStates.idle);
}

// Applies a look at once. Only the rates, colours and glow are read; the duration and the curves
// matter to transitionTreeToState alone, which calls this for every step.
void CTRL_TreeAnimEvents::hardSetFXState(const FXData &data) {
    fxAssets.lightRaysParticles_Main->Main().rate = data.particleRate_Main;
    fxAssets.lightRaysParticles_Impact->Main().rate = data.particleRate_Impact;
    // Both ray systems share one pair of colours, which is why a transition can read its starting
    // colours from the main one only.
    for (const auto &rays : {fxAssets.lightRaysParticles_Main, fxAssets.lightRaysParticles_Impact}) {
        rays->Main().color = data.particleColor_A;
        rays->Main().otherColor = data.particleColor_B;
    }
    fxAssets.treeMaterial->SetFloat(fxAssets.rimGlowValue_Param, data.rimGlowValue);
    fxAssets.treeMaterial->SetColor(fxAssets.rimGlowColor_Param, data.rimGlowColor);
}

Routine CTRL_TreeAnimEvents::transitionTreeToState(TreeFXState targetState) {
    using enum TreeFXState;
    // The ripen looks leave isGold alone, so the value set on sprouting lasts while the fruit
    // ripens. Of the other looks, only Sprout_Gold sets it to true.
    if (targetState != Ripen && targetState != Ripen_Gold)
        animator->SetBool("isGold", targetState == Sprout_Gold);
    // Has to keep the order of TreeFXState, whose value is the index: Ripen_Gold is 4 and finds
    // ripenGold.
    const FXData *looks[] = {&fxStates.idle,      &fxStates.sprout,  &fxStates.sprout_Gold, &fxStates.ripen,
                             &fxStates.ripenGold, &fxStates.collect, &fxStates.collect_Gold};
    const FXData &target = *looks[size_t(targetState)];
    // Starts from the current look, which may be in the middle of another change.
    const ParticleSystem::Settings &rays = fxAssets.lightRaysParticles_Main->Main();
    // The values are copied, because each step below overwrites the settings they come from.
    FXData from;
    from.particleRate_Main = rays.rate.max;
    from.particleRate_Impact = fxAssets.lightRaysParticles_Impact->Main().rate.max;
    from.particleColor_A = rays.color;
    from.particleColor_B = rays.otherColor;
    from.rimGlowValue = fxAssets.treeMaterial->GetFloat(fxAssets.rimGlowValue_Param);
    from.rimGlowColor = fxAssets.treeMaterial->GetColor(fxAssets.rimGlowColor_Param);
    const float length = target.transitionTime_particlesMain;
    // Time starts one frame in, so the first step already shows a change. With a length of 1 s,
    // frames of 0.25 s and a linear curve, a rate going from 10 to 30 passes 15, 20 and 25 before
    // the loop ends. A length of 0 skips the loop, and with it the division.
    for (float time = FrameTime::Delta(); time < length; time += FrameTime::Delta()) {
        const float part = time / length;
        const float rate = target.particularTransitionCurve.Evaluate(part);
        FXData between;
        between.particleRate_Main = Math::Lerp(from.particleRate_Main, target.particleRate_Main, rate);
        between.particleRate_Impact = Math::Lerp(from.particleRate_Impact, target.particleRate_Impact, rate);
        // The ray colours follow time evenly, while the rates, the glow's strength and its colour
        // each go through a curve.
        between.particleColor_A = Math::Lerp(from.particleColor_A, target.particleColor_A, part);
        between.particleColor_B = Math::Lerp(from.particleColor_B, target.particleColor_B, part);
        between.rimGlowValue =
            Math::Lerp(from.rimGlowValue, target.rimGlowValue, target.shaderValueCurve.Evaluate(part));
        between.rimGlowColor =
            Math::Lerp(from.rimGlowColor, target.rimGlowColor, target.shaderColorCurve.Evaluate(part));
        hardSetFXState(between);
        co_await NextFrame();
    }
    // Sets the exact target, as the last step stops short of it and a curve needn't end at 1.
    hardSetFXState(target);
    curFXData = target;
}

// --- Called by the tree's clips ---

void CTRL_TreeAnimEvents::sproutApples(bool isGold) { appleController->SproutApples(isGold); }
void CTRL_TreeAnimEvents::ripenApples(bool isGold) { appleController->RipenApples(isGold); }
void CTRL_TreeAnimEvents::collectApples() { appleController->CollectApples(); }

void CTRL_TreeAnimEvents::spawnParticles(PFXType fxType) {
    const FXAssets &fx = fxAssets;
    // Has to keep the order of PFXType. The charge effects go behind the tree, the others before
    // it.
    const std::pair<Ref<RectTransform>, Ref<RectTransform>> bursts[] = {
        {fx.sprout_Burst, fx.parTrans_Front},     {fx.sproutCharge_Burst, fx.parTrans_Back},
        {fx.sproutGold_Burst, fx.parTrans_Front}, {fx.sproutChargeGold_Burst, fx.parTrans_Back},
        {fx.ripen_Burst, fx.parTrans_Front},      {fx.ripenGold_Burst, fx.parTrans_Front}};
    // Guards the table, since an enum with a fixed underlying type can hold numbers that have no
    // name.
    if (fxType < PFXType::Sprout || fxType > PFXType::Ripen_Gold)
        return;
    // An effect that isn't assigned is skipped.
    if (const auto &[burst, place] = bursts[size_t(fxType)]; burst)
        Instantiate(burst, place.Get());
}

void CTRL_animatorAnimEvents::Describe(TypeDescription<CTRL_animatorAnimEvents> type) {
    using Self = CTRL_animatorAnimEvents;
    // The flags that are set while the popup runs, such as HasHarvestReward, aren't among the
    // described fields.
    type.Base<Component>()
        .Fields<&Self::targetAnimator, &Self::animBoolProp, &Self::appleController, &Self::particleEffects,
                &Self::particleSpawnPoints, &Self::currentGoalTexture, &Self::nextGoalTexture, &Self::harvestGoalImage,
                &Self::harvestGoalImage_Decoy>()
        .Methods<&Self::SetAnimTrigger, &Self::setAnimTriggerInt, &Self::spawnParticles, &Self::startReward,
                 &Self::SproutAnimComplete, &Self::RewardFlowComplete>();
}
DESCRIBED_TYPE(CTRL_animatorAnimEvents, "Tarrowby.CTRL_animatorAnimEvents")

using PFXType = CTRL_TreeAnimEvents::PFXType;
DESCRIBED_ENUM(PFXType, "Tarrowby.CTRL_TreeAnimEvents.PFXType", {"Sprout", PFXType::Sprout},
               {"SproutCharge", PFXType::SproutCharge}, {"Sprout_Gold", PFXType::Sprout_Gold},
               {"SproutCharge_Gold", PFXType::SproutCharge_Gold}, {"Ripen", PFXType::Ripen},
               {"Ripen_Gold", PFXType::Ripen_Gold})

void CTRL_TreeAnimEvents::FXAssets::Describe(TypeDescription<FXAssets> type) {
    type.Fields<&FXAssets::lightRaysParticles_Main, &FXAssets::lightRaysParticles_Impact, &FXAssets::sprout_Burst,
                &FXAssets::sproutCharge_Burst, &FXAssets::sproutGold_Burst, &FXAssets::sproutChargeGold_Burst,
                &FXAssets::ripen_Burst, &FXAssets::ripenGold_Burst, &FXAssets::treeMaterial,
                &FXAssets::rimGlowValue_Param, &FXAssets::rimGlowColor_Param, &FXAssets::parTrans_Back,
                &FXAssets::parTrans_Front>();
}
void CTRL_TreeAnimEvents::FXData::Describe(TypeDescription<FXData> type) {
    type.Fields<&FXData::particleRate_Main, &FXData::particleRate_Impact, &FXData::particleColor_A,
                &FXData::particleColor_B, &FXData::rimGlowValue, &FXData::rimGlowColor,
                &FXData::transitionTime_particlesMain, &FXData::particularTransitionCurve, &FXData::shaderColorCurve,
                &FXData::shaderValueCurve>();
}
void CTRL_TreeAnimEvents::FXStates::Describe(TypeDescription<FXStates> type) {
    type.Fields<&FXStates::idle, &FXStates::sprout, &FXStates::sprout_Gold, &FXStates::ripen, &FXStates::ripenGold,
                &FXStates::collect, &FXStates::collect_Gold>();
}
void CTRL_TreeAnimEvents::Describe(TypeDescription<CTRL_TreeAnimEvents> type) {
    using Self = CTRL_TreeAnimEvents;
    // The animator and curFXData are left out, since OnStart fills them.
    type.Base<Component>()
        .Fields<&Self::appleController, &Self::fxAssets, &Self::fxStates>()
        .Methods<&Self::sproutApples, &Self::ripenApples, &Self::collectApples, &Self::spawnParticles,
                 &Self::resetFXIdle>();
}
DESCRIBED_TYPE(CTRL_TreeAnimEvents, "Tarrowby.CTRL_TreeAnimEvents")

}
