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

// The panel at the play button that shows the progress of the run, and what the last win has changed. The upper number
// counts the run's wins, the lower one is the record. If there is no record, or the run has beaten it, only the run's
// wins are shown, in the place of the lower number.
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
    // Starts the view anew when the run's model was created or removed. That can happen in the middle of a clip, if the
    // player's state or the configuration is replaced.
    template <typename Event>
    void OnAchievement(Event &event);
    void Collapse();
    void Play(const Ref<AnimationClip> &clip) const;
    Routine PlayToEnd(Ref<AnimationClip> clip) const;
    const Ref<AnimationClip> &RestingPose() const;
    void SetNumbers(int32_t upper, int32_t lower) const;
    // Sets the texts of the box by their keys. The second overload adds the number of the turn to the keys.
    void SetBoxTexts(std::string_view header, std::string_view body) const;
    void SetBoxTexts(std::string_view headers, std::string_view bodies, int32_t turn) const;

    Routine ShowRun(Ref<RainbowRunTrackerModel> model);
    Routine Open(RainbowRunTrackerModel &model);
    Routine ShowWin(RainbowRunTrackerModel &model);
    Routine ShowFeat(RainbowRunTrackerModel &model);

    Ref<ClipPlayer> anim;
    Ref<AnimationClip> collapsedAnimState, oneScoreAnimState, twoScoresAnimState, oneScoreWithBoxAnimState;
    // Played once a week, when the tracker first appears.
    Ref<AnimationClip> ftueAnimationClip;
    // Played from the collapsed pose.
    Ref<AnimationClip> showSmallAnimationClip, showWithBestAnimationClip, currentHighScoreAnimationClip;
    Ref<AnimationClip> incrementLowerScoreAnimationClip, incrementUpperScoreAnimationClip;
    Ref<AnimationClip> thresholdWithBestReachedAnimationClip, thresholdWithoutBestReachedAnimationClip;
    Ref<AnimationClip> newHighScoreAnimationClip;
    // The texts of the box; null in a panel without one.
    Ref<Label> bigBoxHeader, bigBoxBody;
    Ref<Label> upperNumber, upperNumberOverlay, lowerNumber, lowerNumberOverlay;

    ViewState currentView = ViewState::COLLAPSED;
    Routine flow;
    // Whether unbinding has stopped a clip.
    bool isCutShort = false;
    Norvex::BusHandlers handlers;
};

}
