/*
 * Connects an event's portal to the systems that change the levels. The controllers aren't told
 * when the portal opens or closes; their constructors hand out callbacks that end in IsOpenHere,
 * so each call reads the portal's state at that moment. One controller gives its callback to the
 * board remaps, the other to the gameplay modifiers and to an object in the service container.
 */
#include "Game/LiveEvents/NewMechanicsReveal/OpenPortalBehaviorControllers.h"

#include "Game/LiveEvents/NewMechanicsReveal/INewPiecesOpenPortalBehaviorController.h"
#include "Game/LiveEvents/NewMechanicsReveal/IPortalInfoProvider.h"
#include "Game/Player/ILevelProgression.h"
#include "MatchGame/Mechanics/Turn/GameplayModifiers.h"

#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;
using MatchGame::GameplayModifierType;

bool AbstractOpenPortalBehaviorController::IsActiveSideContent(const IPortalInfoProvider &portal) {
    if (portal.AllowInSideContent())
        return true;
    // If no level progression is registered, the result is false: a portal barred from side
    // content stays inactive when the player's world can't be determined.
    const auto *levels = Services::Container().ResolveOpt<ILevelProgressionManager>();
    return levels && !levels->IsSideContentActive();
}

bool AbstractOpenPortalBehaviorController::IsOpenHere() const {
    return portalInfoProvider.IsPortalOpen() && IsActiveSideContent();
}

// The base class is constructed before the remaps, so the portal reference is already bound if
// their delegate is called early.
DoubleRainbowCakeBehaviorController::DoubleRainbowCakeBehaviorController(IPortalInfoProvider &portal)
    : AbstractOpenPortalBehaviorController(portal),
      remaps(portal, {this, &DoubleRainbowCakeBehaviorController::IsOpenHere}) {}

// --- New pieces ---

static constexpr std::array newPieces{GameplayModifierType::SeekerCombiner, GameplayModifierType::TappableBreakers,
                                      GameplayModifierType::RainbowEnhancer};

// Tells other code whether the portal to the new pieces is open in the player's current world. Asks the controller that
// was created last, and returns false once that is destroyed.
struct NewPiecesOpenPortal final : INewPiecesOpenPortalBehaviorController {
    explicit NewPiecesOpenPortal(Delegate<bool()> isOpenHere) : isOpenHere(std::move(isOpenHere)) {}
    bool IsNewMechanicsActiveThroughPortal() const override { return isOpenHere(); }
    static void Describe(TypeDescription<NewPiecesOpenPortal> type) {
        type.Interface<INewPiecesOpenPortalBehaviorController>();
    }

    const Delegate<bool()> isOpenHere;
};
DESCRIBED_TYPE(NewPiecesOpenPortal, "Tarrowby.NewPiecesOpenPortal")

NewPiecesOpenPortalBehaviorController::NewPiecesOpenPortalBehaviorController(IPortalInfoProvider &portal)
    : AbstractOpenPortalBehaviorController(portal) {
    // One activator serves all three modifiers, so they are switched on and off together.
    ServiceRef<MatchGame::IGameplayModifierService>()->AddActivator(
        newPieces, {this, &NewPiecesOpenPortalBehaviorController::IsNewGameplayActive});
    // The container shares ownership of this small object, not of the controller. It can therefore
    // outlive the controller, to which it holds only a delegate.
    Services::Container().BindInstance<INewPiecesOpenPortalBehaviorController>(std::make_shared<NewPiecesOpenPortal>(
        Delegate<bool()>(this, &NewPiecesOpenPortalBehaviorController::IsOpenHere)));
}

void AbstractOpenPortalBehaviorController::Describe(TypeDescription<AbstractOpenPortalBehaviorController> type) {
    // The class has no pure virtual functions, so it's this call that marks it as a mere base for
    // the controllers below.
    type.Abstract();
}
void DoubleRainbowCakeBehaviorController::Describe(TypeDescription<DoubleRainbowCakeBehaviorController> type) {
    // The described constructor takes the portal and nothing else. A controller that needs more
    // than that can't be created in the same way as the others.
    type.Base<AbstractOpenPortalBehaviorController>().Constructor<IPortalInfoProvider &>();
}
void NewPiecesOpenPortalBehaviorController::Describe(TypeDescription<NewPiecesOpenPortalBehaviorController> type) {
    type.Base<AbstractOpenPortalBehaviorController>().Constructor<IPortalInfoProvider &>();
}
DESCRIBED_TYPE(DoubleRainbowCakeBehaviorController, "Tarrowby.DoubleRainbowCakeBehaviorController")
DESCRIBED_TYPE(NewPiecesOpenPortalBehaviorController, "Tarrowby.NewPiecesOpenPortalBehaviorController")

}
