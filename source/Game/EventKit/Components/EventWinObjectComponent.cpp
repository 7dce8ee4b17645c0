#include "Game/EventKit/Components/EventBindableObjectComponent.h"
#include "Game/EventKit/Coordinators/ProgressEligibilityConfig.h"
#include "Game/EventKit/EventValidators.h"
#include "Game/EventKit/IEventTraits.h"
#include "Game/EventKit/Level/IWinPromise.h"

#include "Engine/LiveEvents/EventLayers.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using Norvex::IPlayerFacingStateProvider;
using Norvex::PlayerFacingStates;

// Shows on the card before a level what winning it will bring, if it brings anything.
class EventWinObjectComponent final : public EventBindableObjectComponent, public IWinPromise {
public:
    bool IsMade() const override;
    bool NeedsUsualBoard() const override { return onlyOnUsualBoards; }

    static void Describe(TypeDescription<EventWinObjectComponent> type) {
        using Self = EventWinObjectComponent;
        type.Base<EventBindableObjectComponent>().Fields<&Self::states, &Self::validator, &Self::onlyOnUsualBoards>();
    }

private:
    bool ShouldProvideAssetForManager(const ModelBindableObjectManager &) const override { return IsMade(); }

    // The states in which wins count; empty for all.
    std::vector<PlayerFacingStates> states;
    // If set, this validator must accept the event, too: for conditions that `states` can't express.
    Ref<AbstractEventModelValidator> validator;
    bool onlyOnUsualBoards = false;
};

bool EventWinObjectComponent::IsMade() const {
    if (!ActiveModel<Norvex::IEventModel>())
        return false;
    const auto *const progress = ActiveModel<IProgressEvent>();
    const auto *const layer = IPlayerFacingStateProvider::GetPlayerFacingStateProviderFromModel(EventModel());
    return (progress ? progress->CanMakeProgressOnLevelWin() : CountsForProgress(nullptr, true)) &&
           (states.empty() || (layer && std::ranges::count(states, layer->CurrentState()) > 0)) &&
           (!validator || validator->IsDataValid(EventModel()));
}

DESCRIBED_TYPE(EventWinObjectComponent, "Tarrowby.EventWinObjectComponent")

}
