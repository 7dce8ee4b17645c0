/*
 * Puts the challenge's state on the map and in the level flow: a badge that opens the challenge, a
 * button that leaves it and a progress badge. Both badges draw through TierChallengeCakeComponent,
 * which looks up the run itself, so they only tell it whether to preview the next tier. The exit
 * button works on the game's state animator and the player's level progression instead.
 */
#include "Game/EventKit/Badges/CountingEventBadge.h"
#include "Game/EventKit/Badges/EventProgressBadges.h"
#include "Game/Flow/IGameController.h"
#include "Game/LiveEvents/TallCake/ITierChallengeModels.h"
#include "Game/LiveEvents/TallCake/TierChallengeCake.h"
#include "Game/LiveEvents/TallCake/TierChallengeFeature.h"
#include "Game/Player/ILevelProgression.h"
#include "Game/Player/User.h"

#include "Engine/LiveEvents/IQuestModelManager.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Hostside/Animation/Animator.h"
#include "Hostside/Canvas/PointerEvent.h"
#include "Hostside/Scene/SceneObject.h"

namespace Tarrowby {

using namespace Norvex;

// The badge of the challenge, and of the offer to join it. The offer is hidden once the challenge has begun.
class TierChallengeQuestBadge final : public BaseEventBadge {
public:
    void Show() override {
        TierChallengeFeature *challenge = TierChallengeFeature::FindReady();
        // The time is checked again at the tap, because the event can run out after OnStart has
        // let the badge appear.
        if (challenge && EventModel() && EventModel()->TimeLeft() > 0)
            challenge->Show();
    }

    static void Describe(TypeDescription<TierChallengeQuestBadge> type) {
        type.Base<BaseEventBadge>().Fields<&TierChallengeQuestBadge::cake, &TierChallengeQuestBadge::textProgress>();
    }

protected:
    void OnStart() override {
        // Has to come first: the condition below and IsOptIn both read the model.
        FindEventModel();
        const ServiceRef<IQuestModelManager> quests;
        const bool hasBegun = quests && quests->GetFirstActiveQuest<ITierChallengeQuestModel>();
        // If this fails, the base start is skipped altogether. An offer fails it while a challenge
        // quest is active; the challenge's own badge doesn't, since IsOptIn is false for it.
        if (EventModel() && EventModel()->IsActiveWithTimeLeft() && !(IsOptIn() && hasBegun))
            AbstractModelBadge::OnStart();
    }
    void UpdateProgress() override {
        if (!IsOptIn())
            cake->UpdateCake(false);
        const auto *challenge = dynamic_cast<const ITierChallengeQuestModel *>(EventModel());
        // A model that isn't a challenge quest, or whose time is up, clears the cake and leaves
        // both labels as they were.
        if (!challenge || !challenge->IsActiveWithTimeLeft())
            return cake->DeActivate();
        // The timer gives way to the count of tiers. The timer label is optional, while cake and
        // textProgress are used unchecked and must be assigned.
        if (TimerLabel())
            TimerLabel()->Host()->SetActive(false);
        textProgress->Host()->SetActive(true);
        textProgress->SetText(EventBadgeCount::Of(challenge->CompletedTier(), challenge->LevelCount()).Text());
    }

private:
    // Also false without a model, since casting a null pointer gives null.
    bool IsOptIn() const { return dynamic_cast<const ITierChallengeOptInQuestModel *>(EventModel()) != nullptr; }

    Ref<TierChallengeCakeComponent> cake;
    Ref<Label> textProgress;
};

// The button that leads back to the main map.
class TierChallengeExitButton final : public CoreBehaviour, public IPointerClickHandler {
public:
    void OnPointerClick(PointerEvent &) override {
        Animator &flow = ServiceRef<IGameController>()->StateAnimator();
        // The flag is cleared before the trigger is set, so the animator doesn't get the exit
        // while still marked as being in the challenge.
        flow.SetBool(GameControllerState::IS_IN_TIER_CHALLENGE, false);
        flow.SetTrigger(GameControllerState::EXIT_TIER_CHALLENGE);
        ServiceRef<User>()->GetComponent<ILevelProgressionManager>()->Reset();
    }

    static void Describe(TypeDescription<TierChallengeExitButton> type) { type.Base<Component>(); }
};

// Shows the challenge's cake. Before a level it also shows the tier that a win would bring.
class TierChallengeEventProgressBadge final : public BaseEventProgressBadge {
public:
    // The described field forceShowNext turns the preview on in every context; otherwise only the
    // slider before a level has it.
    void Refresh() override { cake->UpdateCake(forceShowNext || Context() == ProgressBadgeContext::PREGAME_SLIDER); }

    static void Describe(TypeDescription<TierChallengeEventProgressBadge> type) {
        type.Base<BaseEventProgressBadge>()
            .Fields<&TierChallengeEventProgressBadge::cake, &TierChallengeEventProgressBadge::forceShowNext>();
    }

protected:
    bool CanShowContextAchievements(IEventModel &) override { return false; }
    bool CanShowContextPreGameSlider(IEventModel &model) override { return CanShowWinProgress(model); }

private:
    Ref<TierChallengeCakeComponent> cake;
    bool forceShowNext = false;
};

DESCRIBED_TYPE(TierChallengeQuestBadge, "Tarrowby.TierChallengeQuestBadge")
DESCRIBED_TYPE(TierChallengeExitButton, "Tarrowby.TierChallengeExitButton")
DESCRIBED_TYPE(TierChallengeEventProgressBadge, "Tarrowby.TierChallengeEventProgressBadge")

}
