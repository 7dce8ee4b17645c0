#pragma once

#include "Foundation/Geometry.h"
#include "Hostside/Frames/Routine.h"
#include "Hostside/Scene/SceneObject.h"

namespace Tarrowby {

// Coins that fly from here to where they are counted, one after the other.
class CoinParticleRewardCollect final : public Component {
public:
    void StartCoinCollectRoutine(Action onCoinCollectComplete);
    void TweenCoin(SceneObject &coin);
    // Back to where it starts, unseen.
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
    // The next one that doesn't fly, from the index on; none while all do.
    SceneObject *TakeFreeCoin(size_t &index) const;
    // A new arc to where the destination is now.
    void UpdateCurve();

    Ref<SceneObject> coin;
    // In seconds: how long coins start, how long each flies, and the time between two.
    float totalTime = 1;
    Ref<Transform> destinationTransform;
    float coinDuration = 0.5f;
    int32_t coinPoolAmmount = 10;
    float timeBetweenCoins = 0.3f;
    // Bends the arc.
    Vector3 offset{-0.04325618f, 0.6137945f, 0};

    std::vector<Ref<SceneObject>> coinPoolList;
    std::vector<Vector3> curvePoints;
};

}
