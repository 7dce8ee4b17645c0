/*
 * Shows the state of the hunt on the map and opens its popup. Once the app is ready, Initialize
 * takes over the model's state; after that, UpdateQuestBadgeTimer compares the model with
 * cachedState and redraws the badge when they differ. Draw picks the label and clip from
 * cachedState alone, so that field must be up to date before it is called. While a window runs, a
 * routine also copies the animated colour values to the picture's material in each frame.
 */
#include "Game/Flow/IGameController.h"
#include "Game/LiveEvents/TreasureHunt/TreasureHuntGEMModel.h"
#include "Game/Map/Badges/ModelBadges.h"

#include "Game/Events/MapEvents.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Engine/Utilities/TimeFormat.h"
#include "Foundation/Describe.h"
#include "Hostside/Animation/Animator.h"
#include "Hostside/Animation/ClipPlayer.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

using namespace Norvex;

// The badge of the first treasure hunt, with a clip for each state. In the state InProgress the clips also colour the
// picture, by two properties of its material.
class TreasureHuntMapBadge final : public BaseQuestBadge {
public:
    void Show() override {
        // The lock keeps a second tap from starting another flow. It is set only once the model
        // has found a popup to show.
        Animator &flow = ServiceRef<IGameController>()->StateAnimator();
        TreasureHuntGEMModel *const hunt = Hunt();
        if (!hunt || flow.GetBool(GameControllerState::BADGE_LOCK))
            return;
        hunt->ShowUIFlow(
            [&flow] {
                // The reference to the animator is still valid here, since ShowUIFlow calls this
                // before it returns. The other callback comes later and looks the animator up
                // again.
                flow.SetBool(GameControllerState::BADGE_LOCK, true);
                flow.SetTrigger(GameControllerState::MAP_EVENT_BADGE);
            },
            // Not bound to the badge, since the map must go on even if the badge has gone by then.
            [] {
                ServiceRef<IGameController>()->StateAnimator().SetTrigger(
                    GameControllerState::MAP_EVENT_BADGE_COMPLETE);
            });
    }

    static void Describe(TypeDescription<TreasureHuntMapBadge> type) {
        using Self = TreasureHuntMapBadge;
        type.Base<BaseQuestBadge>().Fields<&Self::animationComponent, &Self::fill, &Self::color, &Self::image>();
    }

protected:
    void OnStart() override {
        FindEventModel();
        if (Hunt() && Hunt()->IsActive())
            WhenAppIsInitialized(Delegate(this, &TreasureHuntMapBadge::Initialize));
    }

    void Initialize() override {
        // Must come first, since Draw reads it. With the old value, the next timer update would
        // also see a change and play a transition.
        cachedState = Hunt()->State();
        BaseQuestBadge::Initialize();
        Draw(false);
        Services::Event()->AddEventHandler<CancelRequestPreLevelPopup>(this, &TreasureHuntMapBadge::ResetFill);
    }

    void OnEnabled() override {
        BaseQuestBadge::OnEnabled();
        // Catches up on what Draw skipped while the badge was inactive. Only ActionState and Win
        // get their transition here; a running window appears at once.
        if (Hunt())
            Draw(cachedState == TreasureHuntState::ActionState || cachedState == TreasureHuntState::Win);
    }

    void UpdateQuestBadgeTimer() override {
        const TreasureHuntGEMModel *const hunt = Hunt();
        if (!hunt)
            return;
        const TreasureHuntState state = hunt->State();
        if (IsActiveAndEnabled() && state == TreasureHuntState::InProgress)
            TimerLabel()->SetText(GetTimerText());
        else if (IsActiveAndEnabled() && state == TreasureHuntState::Win)
            SetTimerKey("claim");
        // Stores the new state even if the badge is inactive and Draw does nothing; OnEnabled
        // draws it later. If InProgress turns into Win, the exchange returns InProgress, and the
        // badge is redrawn with a transition.
        if (std::exchange(cachedState, state) != state)
            Draw(true);
        else if (IsActiveAndEnabled() && !hunt->IsActive())
            SetTimerKey("end");
    }

    std::string GetTimerText() const override {
        const int64_t timeLeft = Hunt() ? Hunt()->GetTimeLeftInGoalWindow() : 0;
        return timeLeft > 0 ? TimeFormat::SecondsToHumanReadable(timeLeft, TimePrecision::Days)
                            : Services::Translation()->Translate("multiple_events_expired");
    }

private:
    // Shared by NotOptedIn and ActionState, in both of which the player can start a window.
    static constexpr std::string_view START_KEY = "harvest_festival_ftue_button";

    // Null if there is no event or it is of another kind. Initialize and Draw don't test it
    // themselves.
    TreasureHuntGEMModel *Hunt() const { return dynamic_cast<TreasureHuntGEMModel *>(EventModel()); }

    void SetTimerKey(std::string_view key) {
        if (TimerLabel())
            TimerLabel()->SetText(Services::Translation()->Translate(key));
    }

    void Draw(bool withTransition) {
        // An inactive badge is drawn when it becomes active again.
        if (!IsActiveAndEnabled())
            return;
        switch (cachedState) {
        case TreasureHuntState::NotOptedIn:
            DrawStill(START_KEY, "TreasureHunt_Badge_State_Actionable");
            break;
        case TreasureHuntState::ActionState:
            DrawStill(START_KEY, "TreasureHunt_Badge_State_Actionable",
                      withTransition ? "TreasureHunt_Badge_Transition_Actionable" : "");
            break;
        case TreasureHuntState::InProgress:
            // Sets the time at once; otherwise the old label would stay until the next timer
            // update.
            if (withTransition && TimerLabel())
                TimerLabel()->SetText(GetTimerText());
            // Draw may run again in the same state, for example when the badge is enabled, so the
            // earlier routine is stopped first.
            colouring.Stop();
            colouring = StartRoutine(Colour());
            Play("TreasureHunt_Badge_State_Static", withTransition ? "TreasureHunt_Badge_Transition_Static" : "");
            break;
        case TreasureHuntState::Win:
            DrawStill("claim", "TreasureHunt_Badge_State_Complete",
                      withTransition ? "TreasureHunt_Badge_Transition_Complete" : "");
            break;
        case TreasureHuntState::Lose:
            DrawStill("end", "TreasureHunt_Badge_State_Fail");
            break;
        }
        // Must come after the switch, because it replaces the label that the state has set.
        if (!Hunt()->IsActive())
            SetTimerKey("end");
    }

    void DrawStill(std::string_view key, std::string_view clip, std::string_view transition = {}) {
        SetTimerKey(key);
        // Stopped before the fill is reset, as the routine would write its own value back in the
        // next frame.
        colouring.Stop();
        ResetFill();
        Play(clip, transition);
    }

    void Play(std::string_view clip, std::string_view transition) {
        // With a transition, the clip of the state waits in the queue until the transition is
        // over; without one, it starts at once.
        animationComponent->Play(transition.empty() ? clip : transition);
        if (!transition.empty())
            animationComponent->PlayQueued(clip);
    }

    void ResetFill() { image->Material()->SetFloat("_Fill", 0); }

    // Never ends by itself; Draw and DrawStill stop it. The clips change only the two fields, so
    // their values have to be copied to the material in each frame.
    Routine Colour() {
        for (;;) {
            image->Material()->SetFloat("_Fill", fill);
            image->Material()->SetColor("_Color", color);
            co_await NextFrame();
        }
    }

    Ref<ClipPlayer> animationComponent;
    // These values are animated by clips.
    float fill = 0;
    Color color{1, 0, 0, 1};
    Ref<Image> image;

    // The state that the badge has shown last.
    TreasureHuntState cachedState = TreasureHuntState::NotOptedIn;
    Routine colouring;
};
DESCRIBED_TYPE(TreasureHuntMapBadge, "Tarrowby.TreasureHuntMapBadge")

}
