#pragma once

#include "Game/RainbowRun/IRainbowRunTrackerView.h"

#include "Engine/Services/BusHandlers.h"
#include "Engine/UI/Binding/ComponentBinder.h"

#include <array>

namespace Hostside {
class AnimationClip;
class ClipPlayer;
class Label;
}

namespace Tarrowby {

class RainbowRunTrackerModel;

// The panel at the play button that shows how the run goes, and what the last win has changed about it. It plays its
// clips one after another, and rests in one of four poses. The lower number is the record, or the run itself as long as
// there is none or it is the best; then the upper one isn't seen.
class RainbowRunTrackerView final : public Norvex::AbstractBindableComponent, public IRainbowRunTrackerView {
public:
    enum class ViewState : int32_t { COLLAPSED, ONE_SCORE, TWO_SCORES, ONE_SCORE_WITH_BOX };

    static constexpr std::string_view FIRST_HEADER = "rrt_first_header";
    static constexpr std::string_view FIRST_BODY = "rrt_first_body";
    static constexpr std::string_view INTRO_HEADER = "rrt_intro_header";
    static constexpr std::string_view INTRO_BODY = "rrt_intro_body";

    ViewState CurrentView() const { return currentView; }
    bool IsCollapsed() const override { return currentView == ViewState::COLLAPSED; }

    void Bind() override;
    void Unbind() override;

    static void Describe(TypeDescription<RainbowRunTrackerView> type);

protected:
    void OnEnabled() override { OnWorldTypeChanged(); }

private:
    void OnWorldTypeChanged();
    // A replaced state or configuration may bring another model in the middle of a clip.
    template <typename Event>
    void OnAchievement(Event &event);
    void Collapse();
    void Play(const Ref<AnimationClip> &clip) const;
    Routine PlayToEnd(Ref<AnimationClip> clip) const;
    const Ref<AnimationClip> &RestingPose() const;
    void SetNumbers(int32_t upper, int32_t lower) const;
    // Both are beginnings of keys, which end with the number of the turn.
    void SetBoxTexts(std::string_view header, std::string_view body) const;
    void SetBoxTexts(std::string_view headers, std::string_view bodies, int32_t turn) const;

    Routine ShowRun(Ref<RainbowRunTrackerModel> model);
    Routine Open(RainbowRunTrackerModel &model);
    Routine ShowWin(RainbowRunTrackerModel &model);
    Routine ShowFeat(RainbowRunTrackerModel &model);

    Ref<ClipPlayer> anim;
    Ref<AnimationClip> collapsedAnimState, oneScoreAnimState, twoScoresAnimState, oneScoreWithBoxAnimState;
    // The first time in a week.
    Ref<AnimationClip> ftueAnimationClip;
    // From the collapsed pose.
    Ref<AnimationClip> showSmallAnimationClip, showWithBestAnimationClip, currentHighScoreAnimationClip;
    Ref<AnimationClip> incrementLowerScoreAnimationClip, incrementUpperScoreAnimationClip;
    Ref<AnimationClip> thresholdWithBestReachedAnimationClip, thresholdWithoutBestReachedAnimationClip;
    Ref<AnimationClip> newHighScoreAnimationClip;
    // May be missing.
    Ref<Label> bigBoxHeader, bigBoxBody;
    Ref<Label> upperNumber, upperNumberOverlay, lowerNumber, lowerNumberOverlay;

    ViewState currentView = ViewState::COLLAPSED;
    Routine flow;
    // By unbinding.
    bool isCutShort = false;
    Norvex::BusHandlers handlers;
};

}
