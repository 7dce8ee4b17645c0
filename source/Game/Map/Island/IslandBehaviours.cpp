/*
 * Plays the island's shows as actions of animator states, and tells the animator when each has
 * ended. The base class runs the sequence: block input, wait for Show on the current island,
 * unblock, let Answer set a trigger, then dispatch IslandFlowComplete. Its two subclasses supply
 * the show and the trigger that moves the flow on.
 */
#include "Game/Events/MapEvents.h"
#include "Game/Flow/IGameController.h"
#include "Game/Map/Island/BaseIsland.h"
#include "Game/Map/Worlds/IIslandManager.h"

#include "Engine/Services/AsyncService.h"
#include "Engine/Services/BlockadeService.h"
#include "Engine/Services/BlockadeToken.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/CaughtExceptionLogger.h"
#include "Engine/Services/Services.h"
#include "Engine/Utilities/StateActions.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using Norvex::ServiceRef;
using Norvex::Services;

// The base of behaviours that show something on the island, such as clouds that part. Meanwhile the map takes no input.
class IslandShowBehaviour : public Norvex::AbstractStateAction {
public:
    static void Describe(TypeDescription<IslandShowBehaviour> type) { type.Base<AbstractStateAction>(); }

protected:
    virtual Routine Show(AbstractWorld &island) const = 0;
    virtual void Answer(Animator &animator) const = 0;

private:
    void PerformAction(Animator &animator) override { Services::Async()->StartRoutine(Run(&animator)); }
    // Leaving the state early must also lift the blockade, because Run may still be waiting in
    // Show.
    void OnStateExited(Animator &animator, const AnimatorStateInfo &state) override {
        Services::Blockade()->Remove(blockadeToken);
        AbstractStateAction::OnStateExited(animator, state);
    }

    // The animator is taken as a Ref by value, so that the routine holds its own handle across the
    // waits.
    Routine Run(Ref<Animator> animator) {
        Services::Blockade()->Add(blockadeToken);
        try {
            const ServiceRef<IIslandManager> islands;
            if (AbstractWorld *island = islands ? islands->CurrentIsland() : nullptr)
                co_await Show(*island);
        } catch (...) {
            // A failed show is logged and goes no further. Otherwise Answer would be skipped, and
            // the flow would wait for a trigger that does not come. A missing manager or island
            // likewise skips the show but still gets an answer.
            Norvex::CaughtExceptionLogger::Error<IslandShowBehaviour>();
        }
        Services::Blockade()->Remove(blockadeToken);
        Answer(*animator);
        Services::Event()->Dispatch<IslandFlowComplete>();
    }

    Norvex::TypedBlockadeToken<Norvex::BlockadeType> blockadeToken{this, Norvex::BlockadeType::Input};
};
DESCRIBED_TYPE(IslandShowBehaviour, "Tarrowby.IslandShowBehaviour")

// Lets the clouds part over a new island. Then sets the trigger "Affirmative" of the game's flow.
class IslandUnlockBehaviour final : public IslandShowBehaviour {
public:
    static void Describe(TypeDescription<IslandUnlockBehaviour> type) { type.Base<IslandShowBehaviour>(); }

private:
    // An island of another type has nothing to wait for, so the routine ends at once and Run goes
    // on to Answer.
    Routine Show(AbstractWorld &island) const override {
        if (auto *unlockable = dynamic_cast<BaseIsland *>(&island))
            co_await unlockable->UnlockFlow();
    }
    void Answer(Animator &animator) const override {
        // Asked after the show, since the game can have left this state while the clouds were
        // parting.
        if (ServiceRef<IGameController>()->IsInState(GameControllerState::UNLOCK_ISLAND))
            animator.SetTrigger(GameControllerState::AFFIRMATIVE);
    }
};
DESCRIBED_TYPE(IslandUnlockBehaviour, "Tarrowby.IslandUnlockBehaviour")

// Lets the airship fly on. Then sets the trigger "IslandFlowComplete" of the game's flow.
class IslandFlowBehaviour final : public IslandShowBehaviour {
public:
    static void Describe(TypeDescription<IslandFlowBehaviour> type) { type.Base<IslandShowBehaviour>(); }

private:
    Routine Show(AbstractWorld &island) const override { return island.EnterFlow(); }
    void Answer(Animator &animator) const override { animator.SetTrigger(GameControllerState::ISLAND_FLOW_COMPLETE); }
};
DESCRIBED_TYPE(IslandFlowBehaviour, "Tarrowby.IslandFlowBehaviour")

}
