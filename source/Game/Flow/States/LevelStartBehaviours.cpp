#include "Game/Adverts/IVideoAdService.h"
#include "Game/Events/LevelFlowEvents.h"
#include "Game/Flow/IGameController.h"
#include "Game/Flow/StateActions.h"

#include "Engine/LiveEvents/Quests/QuestStateController.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"

// Actions between the card before a level and its first move.
namespace Tarrowby {

using Norvex::ServiceRef;
using Norvex::Services;

struct LoadInterstitialBehavior final : PlainStateBehaviour<LoadInterstitialBehavior> {
    void OnStateEntered(Animator &, const AnimatorStateInfo &) override {
        ServiceRef<IVideoAdService>()->LoadInterstitial();
    }
};
DESCRIBED_TYPE(LoadInterstitialBehavior, "Tarrowby.LoadInterstitialBehavior")

// Plays the advert that the card has asked for. Sets "Affirmative" at once, and again when the advert is over.
class PreLevelInterstitialBehavior final : public Norvex::AbstractStateAction {
public:
    static void Describe(TypeDescription<PreLevelInterstitialBehavior> type) { type.Base<AbstractStateAction>(); }

private:
    void OnEnabled(Animator &) override {
        Services::Event()->AddEventHandler<PlayPreLevelInterstitial>(this, &PreLevelInterstitialBehavior::OnRequest);
    }
    void OnRequest() { playInterstitial = true; }

    void PerformAction(Animator &) override {
        // A day may have ended while the card was open. The win is to count for the new day.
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
