/*
 * Sends coins from a fixed pool along a curve, one at a time, and reports when the launches are
 * over. A coin's active flag doubles as its state: TweenCoin switches it on, ResetCoin switches it
 * off on landing, and TakeFreeCoin picks coins that are off. The pool must therefore be spawned
 * before the routine starts.
 */
#include "Game/EventKit/Popups/CoinParticleRewardCollect.h"

#include "Foundation/Describe.h"
#include "Hostside/Animation/TweenSequence.h"
#include "Hostside/Scene/Instantiate.h"

namespace Tarrowby {

// The number of points on the curve along which the coins fly.
static constexpr int resolution = 9;
static constexpr float secondsBeforeFirstCoin = 2;

void CoinParticleRewardCollect::SpawnPool() {
    if (!coin)
        return;
    // Hidden before it is copied, so that the copies start out hidden, which means free.
    coin->SetActive(false);
    for (int32_t i = 0; i < coinPoolAmmount; ++i) {
        SceneObject *copy = coinPoolList.emplace_back(Instantiate(coin, GetTransform())).Get();
        copy->GetTransform()->SetPosition(GetTransform()->Position());
        copy->GetTransform()->SetRotation({});
    }
}

void CoinParticleRewardCollect::StartCoinCollectRoutine(Action onCoinCollectComplete) {
    StartRoutine(CoinCollectRoutine(std::move(onCoinCollectComplete)));
}

Routine CoinParticleRewardCollect::CoinCollectRoutine(Action onCoinCollectComplete) {
    if (!coinPoolList.empty() && destinationTransform) {
        UpdateCurve();
        co_await WaitForSeconds(secondsBeforeFirstCoin);
    }
    size_t index = 0;
    // Only the pauses between coins count as elapsed, not the frames spent waiting for a free one.
    // With the default times, coins start at 0, 0.3, 0.6 and 0.9 seconds.
    for (float elapsed = 0; elapsed < totalTime && !coinPoolList.empty() && !curvePoints.empty();) {
        SceneObject *next = TakeFreeCoin(index);
        if (!next) {
            co_await NextFrame();
            continue;
        }
        TweenCoin(*next);
        co_await WaitForSeconds(timeBetweenCoins);
        // The minimum lets the loop end even if timeBetweenCoins is 0.
        elapsed += std::max(timeBetweenCoins, 0.01f);
    }
    // Comes one pause after the last launch, not on landing: with the default times, the last coin
    // is still flying.
    onCoinCollectComplete();
}

SceneObject *CoinParticleRewardCollect::TakeFreeCoin(size_t &index) const {
    for (size_t tried = 0; tried < coinPoolList.size(); ++tried) {
        // The index runs on from call to call, so the coins take turns; one round at most is
        // searched.
        SceneObject *candidate = coinPoolList[index++ % coinPoolList.size()].Get();
        if (candidate && !candidate->IsActiveSelf())
            return candidate;
    }
    return nullptr;
}

void CoinParticleRewardCollect::UpdateCurve() {
    const Vector3 start = GetTransform()->Position();
    const Vector3 end = destinationTransform->Position();
    const Vector3 startControl = start * 0.33f + offset;
    const Vector3 endControl = end * 0.33f + offset;
    curvePoints.clear();
    for (int i = 0; i < resolution; ++i) {
        const float t = float(i) / (resolution - 1);
        const float u = 1 - t;
        // A cubic Bézier curve: t runs from 0 to 1 in steps of 1/8, and the first and last points
        // are exactly the start and the destination.
        curvePoints.push_back(start * (u * u * u) + startControl * (3 * u * u * t) + endControl * (3 * u * t * t) +
                              end * (t * t * t));
    }
}

void CoinParticleRewardCollect::TweenCoin(SceneObject &flying) {
    Transform *transform = flying.GetTransform();
    transform->SetLocalScale(Vector3::One);
    flying.SetActive(true);
    // Shrinking starts at 66% of the flight and would last until 116%, so the coin lands before it
    // has shrunk to nothing.
    TweenSequence()
        .Append(TweenStep::MoveAlong(transform, curvePoints, coinDuration))
        .Join(TweenStep::Scale(transform, Vector3::Zero, coinDuration * 0.5f).SetDelay(coinDuration * 0.66f))
        .InsertCallback(coinDuration, {this, [this, landed = Ref<SceneObject>(&flying)] {
                                           if (landed)
                                               ResetCoin(*landed);
                                       }});
}

void CoinParticleRewardCollect::ResetCoin(SceneObject &landed) {
    // Stops the shrinking that is still under way, which would otherwise go on after the scale is
    // restored below.
    KillTweens(landed.GetTransform());
    landed.SetActive(false);
    landed.GetTransform()->SetPosition(GetTransform()->Position());
    landed.GetTransform()->SetLocalScale(Vector3::One);
}

// The registered name StartCoinCollectRoutine leads to CollectWithoutAnswer, the variant without a
// callback.
void CoinParticleRewardCollect::Describe(TypeDescription<CoinParticleRewardCollect> type) {
    using Self = CoinParticleRewardCollect;
    type.Base<Component>()
        .Fields<&Self::coin, &Self::totalTime, &Self::destinationTransform, &Self::coinDuration, &Self::coinPoolAmmount,
                &Self::timeBetweenCoins, &Self::offset>()
        .Method<&Self::CollectWithoutAnswer>("StartCoinCollectRoutine");
}
DESCRIBED_TYPE(CoinParticleRewardCollect, "Tarrowby.CoinParticleRewardCollect")

}
