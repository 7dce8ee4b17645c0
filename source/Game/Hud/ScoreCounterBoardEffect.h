#pragma once

#include "Foundation/Asset.h"
#include "Hostside/Scene/SceneObject.h"
#include "Hostside/Scene/Transform.h"

#include <map>

namespace Hostside {
class Animator;
class Label;
}

namespace Tarrowby {

// "+12" over a block: counts up to the points that the block has earned for a live event, swells with each, and hides.
class BaseScoreCounterBoardEffect final : public Component {
public:
    // In seconds: after this time without new points, the final score is shown at once.
    static constexpr float MAX_COUNT_TIME = 3;

    void AddScore(int32_t newScore);
    // Points beyond endScore are ignored.
    void SetFinalScore(int32_t endScore) { finalScore = endScore; }
    bool HasFinalScore() const { return finalScore > 0; }
    void SetScaleIncreasePercentPerPoint(float value) { scaleIncreasePercentPerPoint = value; }
    void SetMaxScaleIncreasePercent(float value) { maxScaleIncreasePercent = value; }

    void Show() const;
    void Hide();
    // Called by the animation.
    void OnHideComplete();
    // Also raised when the counter is destroyed.
    Signal<BaseScoreCounterBoardEffect> OnHidden;

    static void Describe(TypeDescription<BaseScoreCounterBoardEffect> type);

protected:
    void OnCreated() override { startScale = GetTransform()->LocalScale().x; }
    void OnDestroyed() override { OnHidden.Raise(); }

private:
    // A stretch of the count: from the score that was shown when new points came, up to the new total.
    struct Segment {
        int32_t fromScore;
        int32_t toScore;
        float fromScale;
        float time;
    };

    int32_t Goal() const { return HasFinalScore() ? finalScore : targetScore; }
    Routine Count();
    Segment BeginSegment() const { return {score, targetScore, GetTransform()->LocalScale().x, 0}; }
    void ShowSegment(const Segment &segment);
    void ShowScore(int32_t shown);

    // Must have the triggers "Show" and "Hide".
    Ref<Animator> animator;
    Ref<Label> scoreText;
    float durationSeconds = 1;
    float incrementFinishedPauseSeconds = 0;
    // Percentages of the original scale.
    float scaleIncreasePercentPerPoint = 0;
    float maxScaleIncreasePercent = 150;

    bool playingCount = false;
    int32_t score = 0;
    int32_t targetScore = 0;
    int32_t finalScore = 0;
    float startScale = 1;
};

// Shows at most one counter for each block. Points that come before the counter's template has loaded are not shown.
class ScoreCounterBoardEffectSpawner final : public DataAsset {
public:
    // Values of 0 or less keep those of the template.
    void Initialize(float effectScaleIncreasePercentPerPoint, float effectMaxScaleIncreasePercent);
    void AddScoreFromBlock(int32_t blockModelKey, int32_t score, const Vector3Int &blockCubeKey);
    void SetFinalScoreFromBlock(int32_t blockModelKey, int32_t precalculatedFinalScore, const Vector3Int &blockCubeKey);
    void RemoveBoardEffect(int32_t blockModelKey);

    static void Describe(TypeDescription<ScoreCounterBoardEffectSpawner> type);

private:
    // Returns the block's counter, or a new, inactive one if there is none. Null without a template.
    BaseScoreCounterBoardEffect *InitScoreBlock(int32_t blockModelKey, const Vector3Int &blockCubeKey);
    void OnTemplateLoaded(const Ref<SceneObject> &loaded);

    float effectXOffset = 0;
    float effectYOffset = 0;
    WeakReference boardEffectTemplateWeakRef;

    Ref<BaseScoreCounterBoardEffect> boardEffectTemplate;
    std::map<int32_t, Ref<BaseScoreCounterBoardEffect>> activeBoardEffects;
    float scaleIncreasePercentPerPoint = 0;
    float maxScaleIncreasePercent = 0;
};

}
