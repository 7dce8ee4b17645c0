/*
 * Joins a badge to the welcome screen through the animator of the game controller. Show opens no
 * popup itself: it takes the badge lock and fires a trigger, and the state behaviour below belongs
 * to the state that this leads to. Whether there are events, and whether the screen is switched
 * off, is asked of the services and the configuration at every call, so the badge keeps no copy
 * that could grow stale.
 */
#include "Game/Configuration/SmallFeatureConfig.h"
#include "Game/Flow/IGameController.h"
#include "Game/Flow/States/PopupSequenceBehaviours.h"
#include "Game/Map/Badges/AbstractBadge.h"
#include "Game/Player/User.h"
#include "Game/UI/RegisteredUIComponent.h"
#include "Game/Welcome/IWelcomeScreenBadge.h"
#include "Game/Welcome/IWelcomeService.h"
#include "Game/Welcome/WelcomeConfig.h"

#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Hostside/Scene/SceneObject.h"

namespace Tarrowby {

using Norvex::ServiceRef;
using Norvex::Services;

// Opens the welcome screen. The badge is hidden until the badges' manager activates it.
class WelcomeScreenBadge final : public AbstractBadge, public IWelcomeScreenBadge {
public:
    // The minimum level is inclusive: with a MinimumLevel of 10, level 10 passes and level 9
    // doesn't. The service is tested before its use, so without a welcome service the answer is
    // false.
    bool HasActiveEvents() const override {
        const ServiceRef<IWelcomeService> welcome;
        return ServiceRef<User>()->UnlockedLevel() >= Services::Config()->Get<WelcomeConfig>()->MinimumLevel &&
               welcome && welcome->HasActiveEvents();
    }
    // Independent of HasActiveEvents, which can still be true while the screen is switched off, so
    // a caller has to ask both.
    bool IsDisabled() const override { return Services::Config()->Get<SmallFeatureConfig>()->disableWelcomeScreen; }
    Tarrowby::RegisteredUIComponent *RegisteredUIComponent() const override {
        return GetComponent<Tarrowby::RegisteredUIComponent>();
    }

    void Show() override {
        Animator &flow = ServiceRef<IGameController>()->StateAnimator();
        // The lock is read and then set in the same call, so a second tap finds it set and fires
        // no second trigger. This class doesn't clear it.
        if (flow.GetBool(GameControllerState::BADGE_LOCK))
            return;
        flow.SetBool(GameControllerState::BADGE_LOCK, true);
        flow.SetTrigger(GameControllerState::WELCOME_SCREEN);
    }

    static void Describe(TypeDescription<WelcomeScreenBadge> type) {
        type.Base<AbstractBadge>().Interface<IWelcomeScreenBadge>();
    }

protected:
    void OnCreated() override {
        AbstractBadge::OnCreated();
        Host()->SetActive(false);
    }
};
DESCRIBED_TYPE(WelcomeScreenBadge, "Tarrowby.WelcomeScreenBadge")

// Shows the welcome screen when the game's flow enters the state that the badge triggers.
class WelcomeScreenStateBehavior final : public BasePopupSequenceBehaviour {
public:
    // Names only the base class, which supplies all that this state does.
    static void Describe(TypeDescription<WelcomeScreenStateBehavior> type) { type.Base<BasePopupSequenceBehaviour>(); }
};
DESCRIBED_TYPE(WelcomeScreenStateBehavior, "Tarrowby.WelcomeScreenStateBehavior")

}
