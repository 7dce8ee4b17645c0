/*
 * Shares the fruit out over the slots of the tree, and makes it sprout, ripen and fly to the bar.
 * The coroutines set positions directly, but leave scale and rotation in fields of Apple, from
 * which OnUpdate composes the transform. initializeVariables must come first, because it fills in
 * the transforms, materials and home positions that the rest uses. populateApples then sets
 * numAppleSprites and goldAppleIndex, by which the growing, picking and reward stages find their
 * slots. StopAnimations breaks off whatever runs and clears what it left behind, so that
 * setAppleStateHard can build a state without animation.
 */
#include "Game/LiveEvents/CandiedOrchard/HarvestApples.h"

#include "Game/LiveEvents/CandiedOrchard/HarvestFestivalUIController.h"
#include "Game/LiveEvents/CandiedOrchard/HarvestTree.h"
#include "Game/UI/Motion/Reactions.h"

#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Hostside/Animation/Animator.h"
#include "Hostside/Drawing/LineRenderer.h"
#include "Hostside/Frames/FrameTime.h"
#include "Hostside/Scene/Instantiate.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

using namespace Norvex;

// --- Positions ---

float CTRL_HF_Apples::Eased(float part) const { return appleTweenCurve.Evaluate(part); }

// The offsets are read at the eased part, so the arc keeps pace with the movement. Halfway from x
// 0 to x 100, with an x offset of 10, the result is 60. Curves that are not 0 at their ends make
// the path miss its end points.
Vector3 CTRL_HF_Apples::OnTheWay(const Vector3 &from, const Vector3 &to, float eased, const Arc &arc) {
    return Math::Lerp(from, to, eased) + Vector3(arc.x.Evaluate(eased), arc.height * arc.y.Evaluate(eased), 0);
}

// Gives the place of one transform in the space of the other's parent, which is the space that
// SetLocalPosition expects. The second transform must have a parent.
Vector3 CTRL_HF_Apples::PlaceOf(const Transform &other, const Transform &seenFrom) {
    return seenFrom.Parent()->InverseTransformPoint(other.Position());
}

// Returns null when no effect is assigned, so callers that keep the copy must check it. With
// isBehind the copy becomes the first sibling, which a canvas draws before the others.
RectTransform *CTRL_HF_Apples::Spawn(const Ref<RectTransform> &effect, const Transform &at, Transform *parent,
                                     bool isBehind) {
    if (!effect)
        return nullptr;
    RectTransform *copy = Instantiate(effect, parent);
    copy->SetPosition(at.Position());
    if (isBehind)
        copy->SetAsFirstSibling();
    return copy;
}

// Does nothing for an empty reference. It does not clear the reference; StopAnimations does that
// itself.
void CTRL_HF_Apples::TryDestroyRectTransformGO(const Ref<RectTransform> &rect) {
    if (rect)
        Destroy(rect->Host());
}

// --- Constant movement ---

void CTRL_HF_Apples::initializeVariables() {
    for (size_t i = 0; i < apples.size(); ++i) {
        Apple &apple = apples[i];
        // Spreads the fruit over the round so that they do not move in step: with 4 slots and a
        // loop of 2 s, the timers start at 0, 0.5, 1 and 1.5 s.
        const float phase = float(i) / float(apples.size());
        apple.rotTimer = appleRotLoopTime * phase;
        apple.lightwipeTimer = appleLightWipeTime * phase;
        apple.rectTransform = apple.image->GetRectTransform();
        // The home position is taken once, here, and flights start from it and return to it. The
        // fruit must therefore hang in place when this runs.
        apple.originPosition = apple.rectTransform->LocalPosition();
        apple.trailRenderer = apple.image->GetComponentInChildren<TrailRenderer>(true);
        if (apple.trailRenderer)
            apple.trailRenderer->SetEnabled(false);
        // The shared material is set before Material() is read, so that what is read stems from
        // appleMat. Growth, glow and textures are later written through it, slot by slot.
        apple.image->SetSharedMaterial(appleMat.Get());
        apple.material = apple.image->Material();
    }
}

// Rotation and scale of the fruit are written anew at each update, so a value set directly on its
// transform would not last. Animations change the fields that these steps read instead.
void CTRL_HF_Apples::OnUpdate() {
    trackTransform();
    for (Apple &apple : apples) {
        loopAppleRotation(apple);
        evaluateAppleSquash(apple);
        loopAppleLightWipes(apple);
    }
}

void CTRL_HF_Apples::trackTransform() {
    // Both ends of the tracking may be left out.
    if (!sourceTransform || !targetRectTransform)
        return;
    targetScale = sourceTransform->LocalScale();
    const float turn = sourceTransform->LocalEulerAngles().z;
    // The target turns against the source. With an offset of 90, full weight and a source turned
    // by 10 degrees, it stands at 80; with a weight of 0 it stays at 90.
    targetRectTransform->SetLocalEulerAngles({0, 0, rotateOffset - Math::Clamp01(posTrackingWeight) * turn});
    // Width and height change places: a source scale of (1.2, 0.9, 1) gives (0.9, 1.2, 1) before
    // scaleOffset is added.
    targetRectTransform->SetLocalScale(Vector3(targetScale.y, targetScale.x, targetScale.z) + scaleOffset);
}

// Advances the timer, which starts again after each round. Returns the part of the round that has passed, from 0 to 1.
static float PartOfRound(float &timer, float round) {
    timer += FrameTime::Delta();
    if (timer >= round)
        timer = 0;
    // A round of 0 resets the timer at each call and must not be divided by.
    return round > 0 ? timer / round : 0;
}

void CTRL_HF_Apples::loopAppleRotation(Apple &apple) const {
    const float swing = Math::Clamp01(appleRotCurve.Evaluate(PartOfRound(apple.rotTimer, appleRotLoopTime)));
    // Maps the curve's 0 to 1 onto -1 to 1. With a maximum of 10 degrees, full weight and a swing
    // of 0.75, the fruit leans by 5. The weight does not touch rotationAdd, so animations can
    // still turn a fruit whose swing is stilled.
    const float degrees = appleRotationMax * appleRotationWeight * (2 * swing - 1) + apple.rotationAdd;
    apple.rectTransform->SetLocalEulerAngles({0, 0, degrees});
}

void CTRL_HF_Apples::evaluateAppleSquash(Apple &apple) {
    // Width gains what height loses: a squash of 0.1 adds 0.1 to x and takes 0.1 from y. Depth
    // comes from scaleOffset alone.
    apple.squashAdd = {apple.squash, -apple.squash, 0};
    const Vector3 scale = apple.scaleOffset + apple.scaleAdd + apple.squashAdd;
    apple.rectTransform->SetLocalScale({scale.x, scale.y, apple.scaleOffset.z});
}

void CTRL_HF_Apples::loopAppleLightWipes(Apple &apple) const {
    const float part = PartOfRound(apple.lightwipeTimer, appleLightWipeTime);
    // Doubles the curve's range, so the light pans from 0 to 2.
    apple.material->SetFloat(appleLightWipePanProp, 2 * Math::Clamp01(appleLightWipeCurve.Evaluate(part)));
}

// --- Fruit on the tree ---

void CTRL_HF_Apples::resetAppleCounts() {
    for (Apple &apple : apples) {
        apple.numApples = 0;
        apple.isGold = false;
    }
    tallyActiveApples();
}

void CTRL_HF_Apples::tallyActiveApples() {
    // Counts slots, not fruit: a slot with a cluster of 3 counts once.
    numAppleSprites = int32_t(std::ranges::count_if(apples, [](const Apple &apple) { return apple.numApples > 0; }));
}

void CTRL_HF_Apples::updateDebugText() const { numApplesText->SetText(ToText(numApples)); }

// As the callers use it, bud 0 and fruit 0 make a bare slot, 1 and 0 a bud, and 1 and 1 a ripe
// fruit. The sprouting moves the first value, the ripening the second.
void CTRL_HF_Apples::SetGrowth(const Apple &apple, float bud, float fruit, float glow, const Color &color) const {
    apple.material->SetFloat(appleReveal01Prop, bud);
    apple.material->SetFloat(appleReveal02Prop, fruit);
    apple.material->SetFloat(rimGlowValProp, glow);
    apple.material->SetColor(rimGlowColorProp, color);
}

void CTRL_HF_Apples::populateApples(int32_t appleCount, bool isGold) {
    resetAppleCounts();
    const int32_t slots = int32_t(apples.size());
    if (slots == 0)
        return;
    // 8 fruit on 6 slots make 1 round with 2 left over, so slots 0 and 1 hold 2 each and the other
    // four hold 1.
    const int32_t rounds = appleCount / slots, rest = appleCount % slots;
    for (int32_t i = 0; i < slots; ++i)
        apples[size_t(i)].numApples = rounds + (i < rest);
    // Counted before the golden fruit empties its slot, because later loops run over the slots
    // below numAppleSprites and skip the golden one themselves. With 8 fruit on 6 slots the count
    // stays 6; counted afterwards it would be 5, and slot 5 would be left out.
    tallyActiveApples();
    if (isGold) {
        // With fewer fruit than slots, the gold takes the first free one. Otherwise it takes the
        // first slot that got no leftover fruit: slot 2 for 8 fruit on 6 slots.
        goldAppleIndex = appleCount < slots ? appleCount : rest;
        if (ILogProvider *log = Services::GetLogger<CTRL_HF_Apples>().Debug())
            log->Log(Format("goldAppleIndex = {0} |  numCyclesVal = {1}", goldAppleIndex, rounds));
        Apple &gold = apples[size_t(goldAppleIndex)];
        gold.isGold = true;
        // SetLook does not touch the textures of the golden slot, so they are set here.
        gold.material->SetTexture(mainTexAProp, goldAppleBudTexture.Get());
        gold.material->SetTexture(mainTexBProp, goldAppleTexture.Get());
        // The golden fruit has its slot for itself, so the other fruit there moves to other slots.
        int32_t displaced = std::exchange(gold.numApples, 0);
        if (appleCount < slots - 1)
            ++apples[size_t(goldAppleIndex) + 1].numApples;
        else
            for (Apple &apple : apples)
                if (displaced > 0 && !apple.isGold && apple.numApples <= 3) {
                    // With 8 fruit on 6 slots, the one piece from slot 2 goes to slot 0, which
                    // then holds 3. A slot that holds 4 is passed over, since SetLook has no
                    // picture for more.
                    ++apple.numApples;
                    --displaced;
                }
    }
    std::ranges::for_each(apples, [this](Apple &apple) { SetLook(apple); });
}

void CTRL_HF_Apples::SetLook(Apple &apple) {
    if (apple.isGold) {
        apple.scaleOffset = appleScaleOffsets.at(0);
        return;
    }
    // An empty slot, or a count without a picture, loses its textures and shrinks to nothing.
    if (apple.numApples < 1 || apple.numApples > 4) {
        apple.material->SetTexture(mainTexAProp, nullptr);
        apple.material->SetTexture(mainTexBProp, nullptr);
        apple.material->SetFloat(appleReveal01Prop, 0);
        apple.material->SetFloat(appleReveal02Prop, 0);
        apple.scaleOffset = {};
        return;
    }
    // Counts start at 1 and the lists at 0, so a cluster of 3 uses entry 2. Both texture lists and
    // the scales need four entries, as at() throws beyond the end.
    const size_t cluster = size_t(apple.numApples) - 1;
    apple.material->SetTexture(mainTexAProp, appleBudTextures.at(cluster).Get());
    apple.material->SetTexture(mainTexBProp, appleTextures.at(cluster).Get());
    apple.scaleOffset = appleScaleOffsets.at(cluster);
}

void CTRL_HF_Apples::setAppleStateHard(bool isGold, AppleState appleState) {
    // Must come before treeIsGold is set, because it clears that flag, and before the growth
    // values, because it sets them to 0.
    StopAnimations();
    treeIsGold = isGold;
    populateApples(numApples, isGold);
    const bool isRipe = appleState == AppleState::Ripened;
    const CTRL_TreeAnimEvents::FXStates &looks = treeController->fxStates;
    treeController->hardSetFXState(appleState == AppleState::Off ? looks.idle
                                   : isRipe                      ? (isGold ? looks.ripenGold : looks.ripen)
                                   : isGold                      ? looks.sprout_Gold
                                                                 : looks.sprout);
    for (Apple &apple : apples) {
        if (appleState == AppleState::Off) {
            SetGrowth(apple, 0, 0, 0, sproutColor);
            apple.scaleOffset = {};
        } else if (apple.isGold) {
            SetGrowth(apple, 1, isRipe, 0.5f, isRipe ? ripenColor_Gold : sproutColor_Gold);
        } else if (&apple - apples.data() < numAppleSprites) {
            // The distance from the first element is the slot's number. Slots past numAppleSprites
            // keep the zero growth from StopAnimations.
            SetGrowth(apple, 1, isRipe, 0, isRipe ? ripenColor : sproutColor);
        }
    }
    // StopAnimations has removed the old rays, so this spawns new ones.
    if (isGold && appleState != AppleState::Off)
        handleGoldRayParticles(goldAppleIndex);
}

void CTRL_HF_Apples::Swell(float part) const {
    static const PropertyName swell = "_Swell";
    // Part 0 gives 0.75, one half gives 1.05 and 1 gives 1.35.
    for (const Apple &apple : apples)
        apple.material->SetFloat(swell, Math::Lerp(0.75f, 1.35f, part));
}

void CTRL_HF_Apples::handleGoldRayParticles(int32_t index) {
    const RectTransform &gold = *apples.at(size_t(index)).rectTransform;
    // The rays are made once and then moved, so repeated calls for the same tree do not pile up
    // copies.
    if (!particles_GoldAppleSpawned) {
        particles_GoldAppleSpawned = Spawn(particles_GoldApple, gold, gold.Parent(), true);
        return;
    }
    particles_GoldAppleSpawned->SetParent(gold.Parent());
    particles_GoldAppleSpawned->SetPosition(gold.Position());
    particles_GoldAppleSpawned->SetAsFirstSibling();
}

void CTRL_HF_Apples::StopAnimations() {
    // The routines stop first; otherwise one of them could write over the values that are reset
    // below.
    StopAllRoutines();
    for (Apple &apple : apples) {
        apple.rectTransform->SetLocalPosition(apple.originPosition);
        apple.squash = apple.rotationAdd = 0;
        apple.scaleAdd = {};
        apple.material->SetFloat(appleRevealFinalProp, 0);
        SetGrowth(apple, 0, 0, 0, sproutColor);
        if (apple.trailRenderer)
            apple.trailRenderer->SetEnabled(false);
    }
    for (const Ref<Image> &overlay : {screenOverlayPanel_Standard, screenOverlayPanel_Gold})
        overlay->SetColor(Color::Clear);
    TryDestroyRectTransformGO(particles_GoldAppleSpawned);
    TryDestroyRectTransformGO(particles_StandardAppleSpawned);
    // handleGoldRayParticles decides by this reference whether to spawn, so it must not keep
    // pointing to the destroyed rays.
    particles_GoldAppleSpawned = particles_StandardAppleSpawned = nullptr;
    appleRotationWeight = 1;
    // A reveal that was broken off may have left rewardSpawned set, and the next one would then
    // hold back its rewards.
    rewardSpawned = treeIsGold = false;
    animEventsCtrl->harvestGoalImage->SetEnabled(false);
    animEventsCtrl->harvestGoalImage_Decoy->SetEnabled(true);
}

// --- Growing ---

Routine CTRL_HF_Apples::sproutApplesCO(bool isGold) {
    treeIsGold = isGold;
    populateApples(numApples, isGold);
    // The golden fruit opens first, and the loop below skips it.
    if (isGold) {
        StartRoutine(sproutSingleAppleCO(size_t(goldAppleIndex)));
        co_await WaitForSeconds(appleSproutDelay);
    }
    for (size_t i = 0; i < size_t(numAppleSprites); ++i) {
        if (apples[i].isGold)
            continue;
        StartRoutine(sproutSingleAppleCO(i));
        co_await WaitForSeconds(appleSproutDelay);
    }
    // Comes one appleSproutDelay after the last fruit has started, without waiting for that fruit
    // to finish opening.
    animEventsCtrl->SproutAnimComplete();
}

Routine CTRL_HF_Apples::sproutSingleAppleCO(size_t index) {
    Apple &apple = apples[index];
    apple.material->SetColor(rimGlowColorProp, apple.isGold ? sproutColor_Gold : sproutColor);
    if (apple.isGold) {
        Spawn(particles_goldAppleCharge, *apple.rectTransform, apple.rectTransform->Parent());
        handleGoldRayParticles(int32_t(index));
    }
    for (float time = FrameTime::Delta(); time < appleSproutTime; time += FrameTime::Delta()) {
        const float open = Math::Clamp01(appleRevealCurve.Evaluate(time / appleSproutTime));
        const float glow = Math::Clamp01(rimGlowCurve.Evaluate(time / appleSproutTime));
        // The fruit straightens as it opens: with a sprout turn of 40 degrees and a quarter open,
        // 30 are left.
        apple.rotationAdd = appleSproutRot * (1 - open);
        apple.material->SetFloat(appleReveal01Prop, open);
        // Gold glows between 0.5 and 1.4 and settles at 0.5; other fruit glow between 0 and 1 and
        // settle at 0.
        apple.material->SetFloat(rimGlowValProp, apple.isGold ? 0.5f + 0.9f * glow : glow);
        co_await NextFrame();
    }
    // The loop ends short of its last moment, so the final values are set outright.
    apple.rotationAdd = 0;
    apple.material->SetFloat(appleReveal01Prop, 1);
    apple.material->SetFloat(rimGlowValProp, apple.isGold ? 0.5f : 0);
}

Routine CTRL_HF_Apples::ripenApplesCO(bool isGold) {
    if (isGold)
        StartRoutine(ripenSingleAppleCO(size_t(goldAppleIndex)));
    // Waits here even without a golden fruit, unlike the sprouting.
    co_await WaitForSeconds(appleSproutDelay);
    for (size_t i = 0; i < size_t(numAppleSprites); ++i) {
        if (apples[i].isGold)
            continue;
        StartRoutine(ripenSingleAppleCO(i));
        co_await WaitForSeconds(appleSproutDelay);
    }
}

Routine CTRL_HF_Apples::ripenSingleAppleCO(size_t index) {
    const Apple &apple = apples[index];
    apple.material->SetColor(rimGlowColorProp, apple.isGold ? ripenColor_Gold : ripenColor);
    for (float time = FrameTime::Delta(); time < appleRipenTime; time += FrameTime::Delta()) {
        const float glow = Math::Clamp01(rimGlowCurve.Evaluate(time / appleRipenTime));
        apple.material->SetFloat(rimGlowValProp, apple.isGold ? 0.5f + 0.3f * glow : glow);
        apple.material->SetFloat(appleReveal02Prop, Math::Clamp01(appleRevealCurve.Evaluate(time / appleRipenTime)));
        co_await NextFrame();
    }
    apple.material->SetFloat(rimGlowValProp, apple.isGold ? 0.5f : 0);
    apple.material->SetFloat(appleReveal02Prop, 1);
    // Slots count from 0, so with 6 in use it is slot 5 that lets the player harvest.
    if (int32_t(index) + 1 == numAppleSprites)
        HF_UI_Ctrl->EnableHarvest();
}

// --- Picking ---

// Makes all fruit ripe first, since the player may pick it while the last pieces are still ripening.
void CTRL_HF_Apples::CollectApples() {
    // Also stops ripening routines, which would otherwise go on writing growth while the fruit
    // flies.
    StopAllRoutines();
    for (size_t i = 0; i < apples.size(); ++i) {
        Apple &apple = apples[i];
        apple.rotationAdd = 0;
        if (apple.isGold || i < size_t(numAppleSprites))
            SetGrowth(apple, 1, 1, apple.isGold ? 0.5f : 0, apple.isGold ? ripenColor_Gold : ripenColor);
    }
    StartRoutine(collectApplesCO());
}

Routine CTRL_HF_Apples::collectApplesCO() {
    for (size_t i = 0; i < size_t(numAppleSprites); ++i) {
        // The golden fruit stays on the tree, as its own reward animation takes it from there.
        if (apples[i].isGold)
            continue;
        StartRoutine(collectSingleApple(i));
        co_await WaitForSeconds(appleTweenDelay);
    }
    // When a reward follows, EndRewards brings the watering can back instead, after the animation.
    if (!animEventsCtrl->HasHarvestReward && !animEventsCtrl->FinalReward)
        Trigger(WATERCANAPPEAR_ANIM_TRIGGER);
}

Routine CTRL_HF_Apples::collectSingleApple(size_t index) {
    Apple &apple = apples[index];
    RectTransform &rect = *apple.rectTransform;
    TrailRenderer *trail = apple.trailRenderer.Get();
    if (trail) {
        // Drops the points of an earlier flight. The trail then lengthens with the time flown, up
        // to appleTrailTime.
        trail->Clear();
        trail->SetTime(0);
        trail->SetEnabled(true);
    }
    const Vector3 scale = apple.scaleOffset;
    const Arc arc{appleTweenPosX_Add, appleTweenPosY_Add};
    for (float time = FrameTime::Delta(); time < appleTweenTime; time += FrameTime::Delta()) {
        if (trail)
            trail->SetTime(std::min(time, appleTrailTime));
        const float part = time / appleTweenTime;
        rect.SetLocalPosition(OnTheWay(apple.originPosition, PlaceOf(*appleTweenTarget, rect), Eased(part), arc));
        // The size follows the plain part of the time, while the position follows the eased one.
        apple.scaleOffset = scale * appleTweenScale.Evaluate(part);
        co_await NextFrame();
    }
    if (progBarReact)
        progBarReact->startReact();
    Spawn(particles_UIBar_Red, *appleTweenTarget, appleTweenTarget->Parent());
    SetGrowth(apple, 0, 0, 0, ripenColor);
    if (appleGoldMat) {
        appleGoldMat->SetFloat(appleReveal01Prop, 0);
        appleGoldMat->SetFloat(appleReveal02Prop, 0);
    }
    // The fruit, now invisible, waits at the bar until its trail has faded. Sent home at once, it
    // would drag the trail back across the screen.
    rect.SetLocalPosition(PlaceOf(*appleTweenTarget, rect));
    apple.scaleOffset = scale;
    co_await WaitForSeconds(appleTrailTime);
    if (trail)
        trail->SetEnabled(false);
    rect.SetLocalPosition(apple.originPosition);
}

// Triggers go to the root animator; the tree has an animator of its own.
void CTRL_HF_Apples::Trigger(std::string_view name) const { rootAnimator->SetTrigger(name); }

// The image alone is described, since the other fields are filled in while the game runs.
void CTRL_HF_Apples::Apple::Describe(TypeDescription<Apple> type) { type.Fields<&Apple::image>(); }

void CTRL_HF_Apples::Describe(TypeDescription<CTRL_HF_Apples> type) {
    using Self = CTRL_HF_Apples;
    type.Base<Component>()
        .Fields<&Self::apples, &Self::appleRotationMax, &Self::appleRotationWeight, &Self::appleRotLoopTime,
                &Self::appleLightWipeTime, &Self::appleScaleOffsets, &Self::appleRotCurve, &Self::appleLightWipeCurve,
                &Self::appleRevealCurve, &Self::rimGlowCurve, &Self::sproutColor, &Self::sproutColor_Gold,
                &Self::ripenColor, &Self::ripenColor_Gold, &Self::appleSproutRot, &Self::appleSproutTime,
                &Self::appleSproutDelay, &Self::appleRipenTime, &Self::appleTweenTime, &Self::appleTweenDelay,
                &Self::appleTrailTime, &Self::appleTweenTarget, &Self::appleTweenCurve, &Self::appleTweenPosX_Add,
                &Self::appleTweenPosY_Add, &Self::appleTweenScale, &Self::appleMat, &Self::appleGoldMat,
                &Self::appleBudTextures, &Self::appleTextures, &Self::goldAppleBudTexture, &Self::goldAppleTexture>()
        .Fields<&Self::appleLightWipePanProp, &Self::appleReveal01Prop, &Self::appleReveal02Prop,
                &Self::appleRevealFinalProp, &Self::rimGlowValProp, &Self::rimGlowColorProp, &Self::mainTexAProp,
                &Self::mainTexBProp, &Self::particles_goldAppleCharge, &Self::particles_UIBar_Red,
                &Self::particles_GoldApple, &Self::sourceTransform, &Self::targetRectTransform, &Self::rotateOffset,
                &Self::scaleOffset, &Self::posTrackingWeight, &Self::progBarReact, &Self::treeAnimator,
                &Self::rootAnimator, &Self::treeController, &Self::HF_UI_Ctrl, &Self::animEventsCtrl,
                &Self::numApplesText>()
        .Fields<&Self::rewardTweenTime, &Self::rewardFinalTweenTime, &Self::rewardWaitTime, &Self::rewardRevealDelay,
                &Self::rewardImageSpawnDelay, &Self::rewardTargetScale, &Self::goldAppleAwardRevealTime,
                &Self::rewardNewFadeInTime, &Self::rewardScaleCurve, &Self::rewardSquashCurve,
                &Self::rewardRotationCurve, &Self::rewardXOffsetCurve, &Self::rewardYOffsetCurve,
                &Self::rewardFinalXOffsetCurve, &Self::rewardFinalYOffsetCurve, &Self::rewardGoalImage,
                &Self::rewardGoalImage_Decoy, &Self::particleInstanceLayer, &Self::particles_StandardApple,
                &Self::particles_rewardGoldCharge, &Self::particles_rewardGoldBurst,
                &Self::particles_rewardStandardCharge, &Self::particles_rewardStandardBurst, &Self::tweenTarget_Center,
                &Self::screenOverlayPanel_Standard, &Self::screenOverlayPanel_Gold>()
        .Method<&Self::updateDebugText>("updateDebugText");
}
DESCRIBED_TYPE(CTRL_HF_Apples, "Tarrowby.CTRL_HF_Apples")

}
