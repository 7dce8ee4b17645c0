/*
 * Shows a "+N" counter on the board for a block and counts it up as points arrive. The spawner
 * keeps one counter per block key, creates it when first needed and hands it the points. AddScore
 * raises targetScore and starts the Count routine if none is under way; Count moves the shown
 * score towards the goal frame by frame, pauses, and then triggers Hide. OnHideComplete raises
 * OnHidden, upon which the spawner destroys the counter. Initialize has to deliver the template
 * first, as no counter can be created without it.
 */
#include "Game/Hud/ScoreCounterBoardEffect.h"

#include "MatchGame/Presentation/BoardController.h"
#include "MatchGame/Presentation/ILevelManager.h"

#include "Engine/Assets/AssetService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Hostside/Animation/Animator.h"
#include "Hostside/Frames/FrameTime.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

// --- The counter ---

void BaseScoreCounterBoardEffect::AddScore(int32_t newScore) {
    // Keeps targetScore from passing a known final score: with a final score of 100 and a target
    // of 90, a further 25 points add just 10. Once the target is reached nothing is left to add,
    // and the call returns.
    const int32_t points = HasFinalScore() ? std::min(newScore, finalScore - targetScore) : newScore;
    if (points < 1)
        return;
    targetScore += points;
    // While a count is under way, raising targetScore is enough, as Count reads it again at each
    // frame. A second routine would write to the same label.
    if (std::exchange(playingCount, true))
        return;
    try {
        StopAllRoutines();
        StartRoutine(Count());
    } catch (const std::exception &error) {
        Norvex::Services::GetLogger<BaseScoreCounterBoardEffect>().Error(
            "BaseScoreCounterBoardEffect AddScore threw exception! {0}", error.what());
    }
}

// The outer loop runs once per burst of points, the inner one once per frame. With a duration of 0
// or less the inner loop is skipped, and the goal is shown at once.
Routine BaseScoreCounterBoardEffect::Count() {
    if (score <= 0)
        Show();
    // Goes on if more points have come during the pause.
    while (score < Goal()) {
        Segment segment = BeginSegment();
        while (durationSeconds > 0 && score < Goal()) {
            // Points came during the segment, so a new one is begun that takes in the higher
            // target.
            if (targetScore > segment.toScore)
                segment = BeginSegment();
            // Drawn before the wait, so a segment's first frame is shown at its starting time, and
            // the time of the frame is added afterwards.
            ShowSegment(segment);
            co_await NextFrame();
            segment.time += FrameTime::Delta();
        }
        // Ends on the exact goal, whatever the last frame had reached.
        ShowScore(Goal());
        co_await WaitForSeconds(incrementFinishedPauseSeconds);
    }
    // Hide stops all routines, this one included, so nothing may follow it.
    Hide();
}

// Divides by durationSeconds, which Count has checked to be above 0. If the final score is known,
// a segment that outlasts MAX_COUNT_TIME jumps straight to it.
void BaseScoreCounterBoardEffect::ShowSegment(const Segment &segment) {
    if (HasFinalScore() && segment.time > MAX_COUNT_TIME)
        return ShowScore(finalScore);
    const float part = std::clamp(segment.time / durationSeconds, 0.0f, 1.0f);
    const auto points = float(segment.toScore - segment.fromScore);
    // With a startScale of 1 and 2 percent per point, 10 points grow the counter from 1 to 1.2. A
    // further 20 would make it 1.6, but a maximum of 50 percent stops it at 1.5.
    const float toScale = std::min(segment.fromScale + startScale * scaleIncreasePercentPerPoint * points / 100,
                                   startScale * (1 + maxScaleIncreasePercent / 100));
    GetTransform()->SetLocalScale(Vector3::One * std::lerp(segment.fromScale, toScale, part));
    // The fraction is cut off: 5 percent of the way from 0 to 10 gives 0, which is raised to 1 so
    // that "+0" is never shown here.
    ShowScore(std::max(1, segment.fromScore + int32_t(part * points)));
}

void BaseScoreCounterBoardEffect::ShowScore(int32_t shown) {
    // score is both the number on the label and the progress that Count compares with the goal.
    score = shown;
    scoreText->SetText(Format("+{0}", score));
}

void BaseScoreCounterBoardEffect::Show() const { animator->SetTrigger("Show"); }

void BaseScoreCounterBoardEffect::Hide() {
    StopAllRoutines();
    animator->SetTrigger("Hide");
}

// Frees the counter for another count and resets its scale. OnHidden is raised last, because the
// spawner's handler destroys the counter.
void BaseScoreCounterBoardEffect::OnHideComplete() {
    playingCount = false;
    GetTransform()->SetLocalScale(Vector3::One * startScale);
    OnHidden.Raise();
}

// --- The spawner ---

void ScoreCounterBoardEffectSpawner::Initialize(float effectScaleIncreasePercentPerPoint,
                                                float effectMaxScaleIncreasePercent) {
    scaleIncreasePercentPerPoint = effectScaleIncreasePercentPerPoint;
    maxScaleIncreasePercent = effectMaxScaleIncreasePercent;
    // The percentages are kept even without a template reference; InitScoreBlock applies them to
    // new counters.
    if (!boardEffectTemplateWeakRef.IsEmpty())
        Norvex::Services::Asset()
            ->Load<SceneObject>(boardEffectTemplateWeakRef)
            ->WithValue(Delegate(this, &ScoreCounterBoardEffectSpawner::OnTemplateLoaded));
}

void ScoreCounterBoardEffectSpawner::OnTemplateLoaded(const Ref<SceneObject> &loaded) {
    if (loaded)
        boardEffectTemplate = loaded->GetComponent<BaseScoreCounterBoardEffect>();
}

void ScoreCounterBoardEffectSpawner::AddScoreFromBlock(int32_t blockModelKey, int32_t score,
                                                       const Vector3Int &blockCubeKey) {
    if (BaseScoreCounterBoardEffect *counter = InitScoreBlock(blockModelKey, blockCubeKey)) {
        // Counters are created inactive, and setting a final score leaves them so; the first
        // points make them visible.
        counter->Host()->SetActive(true);
        counter->AddScore(score);
    }
}

// Creates the counter if need be, so the final score can be set before the first points and limit
// them from the start.
void ScoreCounterBoardEffectSpawner::SetFinalScoreFromBlock(int32_t blockModelKey, int32_t precalculatedFinalScore,
                                                            const Vector3Int &blockCubeKey) {
    if (BaseScoreCounterBoardEffect *counter = InitScoreBlock(blockModelKey, blockCubeKey))
        counter->SetFinalScore(precalculatedFinalScore);
}

// Returns the block's counter or creates one. Returns null while there is no template or board
// controller, and both callers then do nothing. An entry whose reference is empty counts as absent
// and is replaced.
BaseScoreCounterBoardEffect *ScoreCounterBoardEffectSpawner::InitScoreBlock(int32_t blockModelKey,
                                                                            const Vector3Int &blockCubeKey) {
    if (const auto known = activeBoardEffects.find(blockModelKey); known != activeBoardEffects.end() && known->second)
        return known->second.Get();
    MatchGame::IBoardController *level = Norvex::ServiceRef<MatchGame::ILevelManager>()->GetBoardController();
    if (!boardEffectTemplate || !level)
        return nullptr;
    const MatchGame::BoardView &board = level->CurrentBoard()->View();
    BaseScoreCounterBoardEffect *counter = Instantiate(boardEffectTemplate, board.GetTransform());
    counter->Host()->SetActive(false);
    counter->GetTransform()->SetLocalScale(Vector3::One);
    counter->GetTransform()->SetLocalPosition(board.GetLocalPosition(blockCubeKey) +
                                              Vector3(effectXOffset, effectYOffset, 0));
    // A percentage of 0 or less leaves the template's own value in place.
    if (scaleIncreasePercentPerPoint > 0)
        counter->SetScaleIncreasePercentPerPoint(scaleIncreasePercentPerPoint);
    if (maxScaleIncreasePercent > 0)
        counter->SetMaxScaleIncreasePercent(maxScaleIncreasePercent);
    counter->OnHidden.Add(Action(this, [this, blockModelKey, own = Ref(counter)] {
        // OnHidden is raised again when the counter is destroyed; the block may have a new one by then.
        const auto known = activeBoardEffects.find(blockModelKey);
        if (known != activeBoardEffects.end() && known->second.Get() == own.Get())
            RemoveBoardEffect(blockModelKey);
    }));
    activeBoardEffects[blockModelKey] = counter;
    return counter;
}

void ScoreCounterBoardEffectSpawner::RemoveBoardEffect(int32_t blockModelKey) {
    // The entry is taken out before the counter is destroyed. When destruction raises OnHidden
    // again, the handler finds no entry and doesn't come back here.
    if (const auto entry = activeBoardEffects.extract(blockModelKey); entry && entry.mapped())
        Destroy(entry.mapped()->Host());
}

void BaseScoreCounterBoardEffect::Describe(TypeDescription<BaseScoreCounterBoardEffect> type) {
    using Self = BaseScoreCounterBoardEffect;
    type.Base<Component>()
        .Fields<&Self::animator, &Self::scoreText, &Self::durationSeconds, &Self::incrementFinishedPauseSeconds,
                &Self::scaleIncreasePercentPerPoint, &Self::maxScaleIncreasePercent>()
        .Methods<&Self::OnHideComplete>();
}
DESCRIBED_TYPE(BaseScoreCounterBoardEffect, "Tarrowby.UI.Components.BaseScoreCounterBoardEffect")
void ScoreCounterBoardEffectSpawner::Describe(TypeDescription<ScoreCounterBoardEffectSpawner> type) {
    using Self = ScoreCounterBoardEffectSpawner;
    // The percentages are left out, as they come from Initialize.
    type.Base<DataAsset>().Fields<&Self::effectXOffset, &Self::effectYOffset, &Self::boardEffectTemplateWeakRef>();
}
DESCRIBED_TYPE(ScoreCounterBoardEffectSpawner, "Tarrowby.UI.Components.ScoreCounterBoardEffectSpawner")

}
