/*
 * Plays the clips that show the state of the run and what the last win has changed. Enabling the
 * view, a change of world, and the creation or removal of the run's model all lead to
 * OnWorldTypeChanged, which stops the running flow, lets the model start or end its run and then
 * starts ShowRun. The flow reads the model's flags and clears each one only after its clip, so a
 * flow that was stopped halfway shows the win again next time.
 */
#include "Game/RainbowRun/RainbowRunTrackerView.h"

#include "Game/Achievements/AchievementEvents.h"
#include "Game/Achievements/AchievementValidators.h"
#include "Game/Events/MapEvents.h"
#include "Game/RainbowRun/IRainbowRunManager.h"
#include "Game/RainbowRun/RainbowRunTrackerModel.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Yielders.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Hostside/Animation/ClipPlayer.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

using namespace Norvex;

// Each occasion, such as a new record, has this many texts, which are shown in turn.
static constexpr int32_t textTurns = 3;
static constexpr float settlingTime = 0.2f;

void RainbowRunTrackerView::Bind() {
    handlers.Add<WorldTypeChanged>(this, &RainbowRunTrackerView::OnWorldTypeChanged);
    handlers.Add<AchievementCreatedEvent>(this, &RainbowRunTrackerView::OnAchievement<AchievementCreatedEvent>);
    handlers.Add<AchievementRemovedEvent>(this, &RainbowRunTrackerView::OnAchievement<AchievementRemovedEvent>);
    // If Unbind has stopped a clip, starts the view anew.
    if (std::exchange(isCutShort, false))
        OnWorldTypeChanged();
}

void RainbowRunTrackerView::Unbind() {
    // Has to be read before Stop, while it can still be seen whether the flow was running.
    isCutShort = flow && !flow.IsOver();
    flow.Stop();
    anim->Stop();
    handlers.Remove();
}

template <typename Event>
void RainbowRunTrackerView::OnAchievement(Event &event) {
    // The events come for other achievements too, and those must not restart the clips.
    if (std::dynamic_pointer_cast<RainbowRunTrackerModel>(event.Model))
        OnWorldTypeChanged();
}

void RainbowRunTrackerView::OnWorldTypeChanged() {
    // The view calls this again when it is switched on.
    if (!IsActiveAndEnabled())
        return;
    // Two flows at once would play their clips on the same player and clear each other's flags.
    flow.Stop();
    auto *model = FindFirstAchievement<RainbowRunTrackerModel>();
    if (!model || !model->IsActive())
        return Collapse();
    model->TryStart();
    const ServiceRef<IRainbowRunManager> run;
    // If there is no manager, or it doesn't make the transition, the run is ended right here.
    if (model->EndNeeded() && !(run && run->TransitionToDefault()))
        model->OnEnd();

    Play(RestingPose());
    // The numbers from before the last win, which is still to be shown.
    const int32_t score = model->CurrentScore() - (model->ScoreIncremented ? 1 : 0);
    const int32_t record = model->CurrentHighScore();
    // With a score of 5 after a win and a record of 7, this shows 4 above 7, and ShowWin then
    // changes the 4 to 5. With a score of 8 and a record of 7, both numbers start at 7. Without a
    // record both show the score.
    SetNumbers(score, model->NewHighScore() || record == 0 ? score : record);
    Services::Event()->Dispatch<StartRainbowRunTrackerFlow>();
    // The view keeps the routine in flow, so that a later call or Unbind can stop it.
    flow = ShowRun(model);
    StartRoutine(Routine(flow));
}

void RainbowRunTrackerView::Collapse() {
    currentView = ViewState::COLLAPSED;
    Play(collapsedAnimState);
    Services::Event()->Dispatch<RainbowRunTrackerFlowComplete>();
}

// --- Showing a run ---

Routine RainbowRunTrackerView::ShowRun(Ref<RainbowRunTrackerModel> model) {
    if (!model->WeeklyIntroShown()) {
        // Stored before the clip, unlike the flags of a win: an intro that is cut short isn't
        // repeated, and the next flow takes the other branch.
        model->SetWeeklyIntroShown(true);
        const bool isFirst = model->CurrentHighScore() == 0;
        SetBoxTexts(isFirst ? FIRST_HEADER : INTRO_HEADER, isFirst ? FIRST_BODY : INTRO_BODY);
        co_await PlayToEnd(ftueAnimationClip);
    } else {
        co_await Open(*model);
        co_await ShowWin(*model);
        co_await ShowFeat(*model);
    }
    // Set only after the clips, since Open plays its clip only while the view counts as collapsed.
    // RestingPose below reads this value, so it must be set first.
    currentView = model->NewHighScore()           ? ViewState::ONE_SCORE_WITH_BOX
                  : model->CurrentHighScore() < 1 ? ViewState::ONE_SCORE
                                                  : ViewState::TWO_SCORES;
    anim->CrossFade(RestingPose()->Name(), settlingTime);
    Services::Event()->Dispatch<RainbowRunTrackerFlowComplete>();
}

// Returns the index of the text about the player's record. A new record takes the next text, but its index is stored
// only when the clip has ended, since the map may start the clip several times.
static int32_t BestTextTurn(const RainbowRunTrackerModel &model) {
    // With a stored index of 2, a new record gives (2 + 1) % 3 = 0, the first text. Until the next
    // record the stored index is used as it is.
    return (model.BestTextIndex() + (model.NewHighScoreJustReached ? 1 : 0)) % textTurns;
}

Routine RainbowRunTrackerView::Open(RainbowRunTrackerModel &model) {
    const bool isBest = model.NewHighScore();
    // The texts are set even if the panel is already open, because ShowFeat plays the clip of a
    // new record without setting them.
    if (isBest)
        SetBoxTexts("rrt_best_header_", "rrt_best_body_", BestTextTurn(model));
    if (!IsCollapsed())
        co_return;
    // A record beaten just now still opens with the old best, and ShowFeat then celebrates it. A
    // record beaten by an earlier win opens with the run's score alone.
    const bool showsRecord = isBest ? model.NewHighScoreJustReached : model.CurrentHighScore() >= 1;
    co_await PlayToEnd(showsRecord ? showWithBestAnimationClip
                       : isBest    ? currentHighScoreAnimationClip
                                   : showSmallAnimationClip);
}

// The model's flags stay set until their clips have been seen to the end.
Routine RainbowRunTrackerView::ShowWin(RainbowRunTrackerModel &model) {
    if (!model.ScoreIncremented)
        co_return;
    const int32_t score = model.CurrentScore();
    const int32_t record = model.CurrentHighScore();
    const bool isLower = model.NewHighScore() || record < 1;
    SetNumbers(score, isLower ? score : record);
    // If a fanfare is due, this clip is left out. The numbers are already the new ones by then.
    if (!model.FanfareThresholdReached)
        co_await PlayToEnd(isLower ? incrementLowerScoreAnimationClip : incrementUpperScoreAnimationClip);
    model.ScoreIncremented = false;
}

Routine RainbowRunTrackerView::ShowFeat(RainbowRunTrackerModel &model) {
    // At most one of the two is shown in a pass, and a new record goes first.
    if (model.NewHighScoreJustReached) {
        co_await PlayToEnd(newHighScoreAnimationClip);
        // Must come before the flag is cleared, since BestTextTurn adds 1 only while it is set.
        // Otherwise the old index would be stored again.
        model.SetBestTextIndex(BestTextTurn(model));
        model.NewHighScoreJustReached = false;
    } else if (model.FanfareThresholdReached) {
        const bool hasRecord = model.CurrentHighScore() != 0;
        const int32_t turn = model.ThresholdTextIndex();
        if (hasRecord)
            SetBoxTexts("rrt_thresh_header_", "rrt_thresh_body_", turn);
        else
            SetBoxTexts("rrt_ftue_thresh_header_", "rrt_ftue_thresh_body_", turn);
        co_await PlayToEnd(hasRecord ? thresholdWithBestReachedAnimationClip
                                     : thresholdWithoutBestReachedAnimationClip);
        // Moves on only after the clip, from 0 to 1 to 2 and back to 0, so a fanfare that was cut
        // short keeps its text.
        model.SetThresholdTextIndex((turn + 1) % textTurns);
        model.FanfareThresholdReached = false;
    }
}

// --- Parts of the panel ---

const Ref<AnimationClip> &RainbowRunTrackerView::RestingPose() const {
    switch (currentView) {
    case ViewState::ONE_SCORE:
        return oneScoreAnimState;
    case ViewState::TWO_SCORES:
        return twoScoresAnimState;
    case ViewState::ONE_SCORE_WITH_BOX:
        return oneScoreWithBoxAnimState;
    default:
        return collapsedAnimState;
    }
}

void RainbowRunTrackerView::Play(const Ref<AnimationClip> &clip) const {
    // A missing clip is skipped and leaves the player as it was.
    if (clip && anim->Play(clip->Name()))
        anim->Sample();
}

Routine RainbowRunTrackerView::PlayToEnd(Ref<AnimationClip> clip) const {
    Play(clip);
    // Waits for the player, not for this clip. If the clip is missing or can't be played, it
    // returns as soon as nothing else is playing, and with a looping clip it would not return.
    while (anim->IsPlaying())
        co_await Yielders::YieldNull();
}

void RainbowRunTrackerView::SetNumbers(int32_t upper, int32_t lower) const {
    for (const auto &[number, label, overlay] :
         {std::tuple(upper, upperNumber, upperNumberOverlay), {lower, lowerNumber, lowerNumberOverlay}}) {
        // A number and its overlay are two labels, which must show the same text.
        label->SetText(ToText(number));
        overlay->SetText(ToText(number));
    }
}

void RainbowRunTrackerView::SetBoxTexts(std::string_view header, std::string_view body) const {
    if (!bigBoxHeader || !bigBoxBody)
        return;
    bigBoxHeader->SetText(Services::Translation()->Translate(header));
    bigBoxBody->SetText(Services::Translation()->Translate(body));
}

void RainbowRunTrackerView::SetBoxTexts(std::string_view headers, std::string_view bodies, int32_t turn) const {
    // Turns count from 0 but the keys from 1, so turn 0 takes "rrt_best_header_1" and turn 2 takes
    // "rrt_best_header_3".
    SetBoxTexts(Format("{0}{1}", headers, turn + 1), Format("{0}{1}", bodies, turn + 1));
}

void RainbowRunTrackerView::Describe(TypeDescription<RainbowRunTrackerView> type) {
    using Self = RainbowRunTrackerView;
    // Holds the player, the clips and the labels, but none of the running state such as
    // currentView or flow.
    type.Base<AbstractBindableComponent>()
        .Interface<IRainbowRunTrackerView>()
        .Fields<&Self::anim, &Self::collapsedAnimState, &Self::oneScoreAnimState, &Self::twoScoresAnimState,
                &Self::oneScoreWithBoxAnimState, &Self::ftueAnimationClip, &Self::showSmallAnimationClip,
                &Self::showWithBestAnimationClip, &Self::currentHighScoreAnimationClip,
                &Self::incrementLowerScoreAnimationClip, &Self::incrementUpperScoreAnimationClip,
                &Self::thresholdWithBestReachedAnimationClip, &Self::thresholdWithoutBestReachedAnimationClip,
                &Self::newHighScoreAnimationClip, &Self::bigBoxHeader, &Self::bigBoxBody, &Self::upperNumber,
                &Self::upperNumberOverlay, &Self::lowerNumber, &Self::lowerNumberOverlay>();
}
DESCRIBED_TYPE(RainbowRunTrackerView, "Tarrowby.RainbowRunTrackerView")

}
