#pragma once

#include "Game/LiveEvents/BiscuitClimb/Path/BiscaneClimbSharedAssets.h"
#include "Game/LiveEvents/BiscuitClimb/Path/BiscaneClimbStepPlatforms.h"

#include "Hostside/Animation/Eases.h"
#include "Hostside/Drawing/ParticleSystem.h"

namespace Tarrowby {

// Fits the pieces of a breaking stone to its size, and gives them the look of the tiers or of the champions' climb.
class BiscaneCrumbleScaleAdjusment final : public Component {
public:
    void AdjustScale(const RectTransform &referenceRect);
    void ResetToDefault();
    void CurrentTierIsChampion(bool isChampion);

    static void Describe(TypeDescription<BiscaneCrumbleScaleAdjusment> type);

private:
    std::vector<Ref<Image>> ccParts;
    std::vector<Ref<Image>> ogParts;
    // The pieces are scaled by the width and height of referenceRect, multiplied by these factors.
    float baseWidthScale = 0.0042f;
    float baseHeightScale = 0.0068f;
};

// Breaks the stone from which players have dropped out. Its pieces replace the stone's picture, and fall one after the
// other.
class BiscaneClimbBiscaneCrumble final : public Component {
public:
    void SetupBiscaneToCrumble(BiscaneClimbStepPlatform &biscaneToCrumble, int32_t tierIndex, bool isChamp);
    void StartToCrumbleAt();
    void StopCrumble();

    static void Describe(TypeDescription<BiscaneClimbBiscaneCrumble> type);

protected:
    void OnCreated() override;

private:
    Routine Crumble();
    void Fall(Transform &piece);
    void OnPieceFallen();
    Routine Finish();
    void ResetToDefaultState();
    void ResetSprites();
    void Tint(const Color &color);

    // Each piece has a mask, and its picture as a child.
    std::vector<Ref<Transform>> crumblePiecesToFallInOrder;
    // The surface of the water into which the pieces fall.
    Ref<Transform> fallPosition;
    Ref<ParticleSystem> crumbleParticles;
    Ref<BiscaneCrumbleScaleAdjusment> biscaneAdjustment;
    Ref<Transform> biscaneCrumbleParent;
    std::vector<Ref<Image>> allCrumbleImages;
    Ref<BiscaneClimbSharedAssets> biscaneClimbSharedAssets;
    Vector3 vfxPosOffset;
    // Bubbles where the stone has sunk.
    Ref<Transform> vfxTransform;
    std::vector<Ref<ParticleSystem>> vfxParticles;

    float fallDuration = 0.3f;
    EaseKind fallEase = EaseKind::InQuad;
    // The longest pause between two pieces.
    float nexCrumbleTime = 0.1f;
    float durationOfBuoyancy = 0.3f;
    int32_t vibratoOfBuoyancy = 3;
    float elasticityOfBuoyancy = 0.3f;
    Vector3 yBounce{0, 1, 0};
    float sinkDistance = 0.05f;
    float sinkDuration = 1;
    float rotationDuration = 1;

    int32_t completedCrumbleCount = 0;
    Vector3 ogTransform;
    std::vector<Vector3> crumblePiecesDefaultState;
    std::vector<Ref<Sprite>> originalCrumbleSprites;
};

}
