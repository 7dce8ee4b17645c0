#include "Game/Adverts/IVideoAdService.h"
#include "Game/Events/LevelFlowEvents.h"
#include "Game/Flow/IGameController.h"
#include "Game/Flow/StateActions.h"

#include "Engine/LiveEvents/Quests/QuestStateController.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"

// Actions between the popup before a level and the level's first move.
namespace Tarrowby {

using Norvex::ServiceRef;
using Norvex::Services;

struct LoadInterstitialBehavior final : PlainStateBehaviour<LoadInterstitialBehavior> {
    void OnStateEntered(Animator &, const AnimatorStateInfo &) override {
        ServiceRef<IVideoAdService>()->LoadInterstitial();
    }
};
DESCRIBED_TYPE(LoadInterstitialBehavior, "Tarrowby.LoadInterstitialBehavior")

// Plays the advert that the popup before the level has asked for. The flow doesn't wait for its end: the trigger
// "Affirmative" is set at once, and once more when the advert is over.
class PreLevelInterstitialBehavior final : public Norvex::AbstractStateAction {
public:
    static void Describe(TypeDescription<PreLevelInterstitialBehavior> type) { type.Base<AbstractStateAction>(); }

private:
    void OnEnabled(Animator &) override {
        Services::Event()->AddEventHandler<PlayPreLevelInterstitial>(this, &PreLevelInterstitialBehavior::OnRequest);
    }
    void OnRequest() { playInterstitial = true; }

    void PerformAction(Animator &) override {
        // Brings the quests up to date: if a day has ended while the popup before the level was open, the win is to
        // count for the new one.
        if (const ServiceRef<Norvex::QuestStateController> quests; quests)
            quests->Check();
        const Action answer =
            AnswerWith(ServiceRef<IGameController>()->StateAnimator(), GameControllerState::AFFIRMATIVE);
        if (std::exchange(playInterstitial, false)) {
            const ServiceRef<IVideoAdService> adverts;
            adverts->SetPlacement(WendalVideoAdsPlacements::PRG, true);
            if (adverts->CanPlay())
                adverts->Play([answer](bool) { answer(); });
        }
        answer();
    }

    bool playInterstitial = false;
};
DESCRIBED_TYPE(PreLevelInterstitialBehavior, "Tarrowby.PreLevelInterstitialBehavior")

// Starts the banners. Play doesn't wait for them.
STATE_ACTION(ShowInGameBannerBehaviour, animator) {
    Services::Event()->Dispatch<StartInGameBanners>();
    animator.SetTrigger(GameControllerState::AFFIRMATIVE);
}

}
