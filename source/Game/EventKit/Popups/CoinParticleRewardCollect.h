#pragma once

#include "Foundation/Geometry.h"
#include "Hostside/Frames/Routine.h"
#include "Hostside/Scene/SceneObject.h"

namespace Tarrowby {

// Coins that fly, one after the other, from this object to the place where they are counted.
class CoinParticleRewardCollect final : public Component {
public:
    void StartCoinCollectRoutine(Action onCoinCollectComplete);
    void TweenCoin(SceneObject &coin);
    // Hides the coin and moves it back to its start.
    void ResetCoin(SceneObject &coin);
    void SpawnPool();
    void Cleanup() { coinPoolList.clear(); }

    static void Describe(TypeDescription<CoinParticleRewardCollect> type);

protected:
    void OnCreated() override { SpawnPool(); }
    void OnDestroyed() override { Cleanup(); }

private:
    Routine CoinCollectRoutine(Action onCoinCollectComplete);
    void CollectWithoutAnswer() { StartCoinCollectRoutine({}); }
    // Returns a coin that isn't flying, or null if all are. The search begins at the index, and moves it on.
    SceneObject *TakeFreeCoin(size_t &index) const;
    // Makes a new curve to the current position of the destination.
    void UpdateCurve();

    Ref<SceneObject> coin;
    // In seconds. New coins start during totalTime, with timeBetweenCoins between two, and each flies for coinDuration.
    float totalTime = 1;
    Ref<Transform> destinationTransform;
    float coinDuration = 0.5f;
    int32_t coinPoolAmmount = 10;
    float timeBetweenCoins = 0.3f;
    // Bends the curve on which the coins fly: both of its control points are moved by this.
    Vector3 offset{-0.04325618f, 0.6137945f, 0};

    std::vector<Ref<SceneObject>> coinPoolList;
    std::vector<Vector3> curvePoints;
};

}
