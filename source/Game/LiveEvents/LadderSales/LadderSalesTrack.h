#pragma once

#include "Game/LiveEvents/LadderSales/LadderSalesTierComponent.h"

#include "Foundation/Curve.h"

namespace Tarrowby {

// The belt with the bundles of a ladder sale, one below the other. When the topmost is taken, the others move up, and
// its view shows the next bundle at the bottom.
//
// Three bundles need 4 tierContainers and a ladderTrackSize of 2; six bundles need 7 and 5.
class LadderSalesTrack final : public Component {
public:
    void Initialize(LadderSalesQuestModel *model);
    void CleanupLadderSalesTiers();

    // The delay is in seconds. isDummy is true for the first move, which brings the bundles in.
    void StartMoveTrackRoutine(LadderSalesTierComponent *tier, float delay, bool isDummy);
    void StopMoveTrackRoutine();
    void AdvancePurchasedTierTrack(LadderSalesTierComponent *tier) { StartMoveTrackRoutine(tier, 0, false); }
    void AdvanceDummyTierTrack(LadderSalesTierComponent *tier, float delay) {
        StartMoveTrackRoutine(tier, delay, true);
    }
    void SetScrimActive(bool isShown);
    void TogglePurchaseButtons(bool areActive);

    // Returns the seconds until all bundles have moved, if each begins 'offset' seconds after the one above. Sets each
    // bundle's entry in offsetTimes to its delay, negated: 0, -offset, -2 * offset…
    static float CalculateDurationAndDelays(float duration, float offset, std::vector<float> &offsetTimes);

    static void Describe(TypeDescription<LadderSalesTrack> type);

protected:
    void OnCreated() override;
    // Starts the move that brings the bundles in, unless it is over. It can't run while the track is inactive.
    void OnEnabled() override {
        if (waitingDummy)
            AdvanceDummyTierTrack(waitingDummy.Get(), 0);
    }
    void OnDisabled() override { StopMoveTrackRoutine(); }

private:
    Routine DummyRoutine(Ref<LadderSalesTierComponent> tier, float delay, float duration, float offset);
    Routine MainRoutine(Ref<LadderSalesTierComponent> tier, float delay, float duration, float offset);
    Routine MoveTrackRoutine(float duration, float offset);
    void MoveTier(size_t index, float ease, float part);
    Routine HandleNewTier(Ref<LadderSalesTierComponent> tier);
    LadderSalesTierComponent *NewTier(Transform &container);
    void InitializeTier(LadderSalesTierComponent &tier, const LadderSalesQuestModel::Tier &data, int32_t index);
    void OnThemeDataLoaded(LadderSalesThemeData *theme);

    Ref<RectTransform> rectTransform;
    std::vector<Ref<Transform>> tierContainers;
    Ref<SceneObject> ladderSalesTierComponentObj;
    Ref<Image> scrim;
    int32_t ladderTrackSize = 2;
    // In seconds: how long one bundle moves, and how much later the next one begins.
    float purchaseDuration = 0.5f, purchaseOffset = 0.1f;
    float dummyDuration = 0.5f, dummyOffset = 0.1f;
    AnimationCurve easeCurve;
    float trackTileSpeed = 0;
    // The pictures of the belt: one between each bundle and the next.
    std::vector<Ref<RawImage>> trackTiles;
    Ref<ClipPlayer> trackAnimator;
    Ref<AnimationClip> trackIdleClip;
    std::vector<Ref<Image>> trackBaseImages;
    std::vector<Ref<Image>> arrowImages;

    Ref<LadderSalesQuestModel> ladderSalesQuestModel;
    // Ordered from the top.
    std::vector<Ref<LadderSalesTierComponent>> instantiatedLadderSalesTiers;
    // The invisible bundle at the top until the other bundles have moved in; null afterwards.
    Ref<LadderSalesTierComponent> waitingDummy;
    std::vector<Vector3> tierLocalPositions;
    Routine moveTrackRoutine;
    // When the popup was opened. Bundles are sold at the prices of that time.
    DateTime accessedDateTime;
};

}
