/*
 * Shows or hides the map's ways into and out of the rainbow run, and keeps a badge supplied with
 * the active challenge. The two buttons share a base that asks IsWayOpen when it is bound and at
 * each WorldTypeChanged; a click then changes the world, which brings the check round again. The
 * badge binder works apart from them: it searches anew at each of its events and hands the result,
 * or null, to the badge.
 */
#include "Game/Events/MapEvents.h"
#include "Game/Map/Badges/ModelBadges.h"
#include "Game/Map/Screen/IslandNavigation.h"
#include "Game/Map/Screen/IslandPagination.h"
#include "Game/Player/ILevelProgression.h"
#include "Game/Player/User.h"
#include "Game/RainbowRun/IRainbowRunManager.h"
#include "Game/UI/Controls/ButtonStateController.h"

#include "Engine/LiveEvents/IEventModelManager.h"
#include "Engine/LiveEvents/Pvp/PVPEvents.h"
#include "Engine/Services/BusHandlers.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Hostside/Scene/SceneObject.h"

// The map's buttons that lead to the rainbow run and back, and the component that gives its badge the running
// challenge.
namespace Tarrowby {

using namespace Norvex;

// A button to another world, visible only if the way there is open. Checked whenever the world changes.
class RainbowRunIslandButton : public IslandButtonPagination {
public:
    void Bind() override { Host()->SetActive(IsWayOpen()); }

    static void Describe(TypeDescription<RainbowRunIslandButton> type) { type.Base<IslandButtonPagination>(); }

protected:
    void OnCreated() override {
        IslandButtonPagination::OnCreated();
        // A button that Bind has hidden depends on this event to be shown again when the world
        // changes.
        Services::Event()->AddEventHandler<WorldTypeChanged>(Action(this, [this] { Bind(); }));
        // Hidden until the first check, so that the button doesn't appear while it is unknown
        // whether the way is open.
        Host()->SetActive(false);
    }
    virtual bool IsWayOpen() const = 0;
    static ILevelProgressionManager &Worlds() { return *ServiceRef<User>()->GetComponent<ILevelProgressionManager>(); }
};
DESCRIBED_TYPE(RainbowRunIslandButton, "Tarrowby.RainbowRunIslandButton")

// The button after the last page of the main map.
class RainbowRunForwardIslandButton final : public RainbowRunIslandButton {
public:
    static void Describe(TypeDescription<RainbowRunForwardIslandButton> type) {
        type.Base<RainbowRunIslandButton>().Fields<&RainbowRunForwardIslandButton::islandPagination>();
    }

private:
    bool IsWayOpen() const override {
        // The pagination is tested first because HasNext needs it. On a page that has a next one
        // the button stays hidden, even if the rainbow run is active.
        return islandPagination && Worlds().Type() == WorldType::DEFAULT && !islandPagination->HasNext() &&
               ServiceRef<IRainbowRunManager>()->IsActive();
    }
    void OnClick() override { Worlds().SwitchModel(WorldType::RAINBOW_RUN, false, true); }

    Ref<IslandPagination> islandPagination;
};
DESCRIBED_TYPE(RainbowRunForwardIslandButton, "Tarrowby.RainbowRunForwardIslandButton")

class RainbowRunBackIslandButton final : public RainbowRunIslandButton {
public:
    static void Describe(TypeDescription<RainbowRunBackIslandButton> type) { type.Base<RainbowRunIslandButton>(); }

private:
    // Asks only for the world and not whether the run is active, so that the player can leave in
    // any case.
    bool IsWayOpen() const override { return Worlds().Type() == WorldType::RAINBOW_RUN; }
    void OnClick() override { IslandPagination::Find()->ReturnToMainMap(); }
};
DESCRIBED_TYPE(RainbowRunBackIslandButton, "Tarrowby.RainbowRunBackIslandButton")

// Gives the running challenge to its badge, which doesn't look for one itself. Without a challenge the badge is hidden.
class RainbowRunBadgeStateBinder final : public AbstractBindableComponent {
public:
    // The challenge is looked up by this text, so it has to match the type name under which the
    // events are registered.
    static constexpr std::string_view MODEL = "RainbowChallengePVPModel";

    void Bind() override {
        // The events below only tell of later changes, so a challenge that is already running has
        // to be found here.
        FindChallenge();
        handlers.Add<PVPModelAdded>(this, &RainbowRunBadgeStateBinder::FindChallenge);
        handlers.Add<PVPModelRemoved>(this, &RainbowRunBadgeStateBinder::FindChallenge);
        handlers.Add<CheckMapBadges>(this, &RainbowRunBadgeStateBinder::FindChallenge);
    }
    void Unbind() override {
        // The handlers go first, so that no event starts another search for a badge that is being
        // unbound.
        handlers.Remove();
        stateController->SetStartPulseOnEnable(false);
        stateController->StopPulse();
    }

    static void Describe(TypeDescription<RainbowRunBadgeStateBinder> type) {
        type.Base<AbstractBindableComponent>()
            .Fields<&RainbowRunBadgeStateBinder::badgeButton, &RainbowRunBadgeStateBinder::stateController>();
    }

private:
    void FindChallenge() {
        const ServiceRef<IEventModelManager> events;
        // Without an event manager the list is empty, which hides the badge just as if no
        // challenge were active. If several are active, the first in the list is taken.
        const auto running = events ? events->GetEventsByTypeName(MODEL) : IEventModelManager::Events();
        const auto first = std::ranges::find_if(running, &IEventModel::IsActive);
        IEventModel *model = first != running.end() ? *first : nullptr;
        // The badge gets its model before it is activated, so it doesn't come up with the previous
        // one.
        badgeButton->SetEventModel(model);
        badgeButton->Host()->SetActive(model != nullptr);
        // Asked after SetActive, so a badge that has only now been shown counts as well.
        if (model && badgeButton->IsActiveAndEnabled())
            stateController->SetStartPulseOnEnable(false);
    }

    Ref<BaseEventBadge> badgeButton;
    Ref<ButtonStateController> stateController;
    BusHandlers handlers;
};
DESCRIBED_TYPE(RainbowRunBadgeStateBinder, "Tarrowby.RainbowRunBadgeStateBinder")

}
