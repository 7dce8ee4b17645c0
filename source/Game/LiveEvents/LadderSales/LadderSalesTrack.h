#pragma once

#include "Game/LiveEvents/LadderSales/LadderSalesTierComponent.h"

#include "Foundation/Curve.h"

namespace Tarrowby {

// The belt that brings the bundles of a ladder sale. Its containers stand below each other; the first one is empty, so
// that what has been taken can leave over it. Whenever a bundle is taken the others move up, and its view comes back at
// the end with the next one.
//
// It needs one container more than it shows bundles, and a size of one less: 4 and 2 for three, 7 and 5 for six.
class LadderSalesTrack final : public Component {
public:
    void Initialize(LadderSalesQuestModel *model);
    void CleanupLadderSalesTiers();

    // After the delay in seconds. The first move, which brings the bundles in, is the one of the dummy.
    void StartMoveTrackRoutine(LadderSalesTierComponent *tier, float delay, bool isDummy);
    void StopMoveTrackRoutine();
    void AdvancePurchasedTierTrack(LadderSalesTierComponent *tier) { StartMoveTrackRoutine(tier, 0, false); }
    void AdvanceDummyTierTrack(LadderSalesTierComponent *tier, float delay) {
        StartMoveTrackRoutine(tier, delay, true);
    }
    void SetScrimActive(bool isShown);
    void TogglePurchaseButtons(bool areActive);

    // How long a move takes in which each begins so much after the one above. The times are the clocks of all of them
    // at its beginning.
    static float CalculateDurationAndDelays(float duration, float offset, std::vector<float> &offsetTimes);

    static void Describe(TypeDescription<LadderSalesTrack> type);

protected:
    void OnCreated() override;
    // A popup that is opened again is set up before it is shown.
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
    // The pieces of the belt, each between two containers.
    std::vector<Ref<RawImage>> trackTiles;
    Ref<ClipPlayer> trackAnimator;
    Ref<AnimationClip> trackIdleClip;
    std::vector<Ref<Image>> trackBaseImages;
    std::vector<Ref<Image>> arrowImages;

    Ref<LadderSalesQuestModel> ladderSalesQuestModel;
    // From the top.
    std::vector<Ref<LadderSalesTierComponent>> instantiatedLadderSalesTiers;
    // Until the bundles have been brought in.
    Ref<LadderSalesTierComponent> waitingDummy;
    std::vector<Vector3> tierLocalPositions;
    Routine moveTrackRoutine;
    // When the popup was opened: prices are as of then.
    DateTime accessedDateTime;
};

}
