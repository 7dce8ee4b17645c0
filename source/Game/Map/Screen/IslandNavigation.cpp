/*
 * Drives the arrows that turn the map's pages and the display of the island's name. The arrows
 * share one tap guard in their base class and leave the page arithmetic to IslandPagination, which
 * also tells them whether to be visible. The name and its banner are worked out from the current
 * world at the moment of binding. The forward arrow and the banner also listen for events while
 * bound, since their state can change without a new binding.
 */
#include "Game/Map/Screen/IslandNavigation.h"

#include "Game/Debug/IDebugService.h"
#include "Game/Events/MapEvents.h"
#include "Game/Events/PetEvents.h"
#include "Game/Events/WorldEvents.h"
#include "Game/Map/Screen/IslandPagination.h"
#include "Game/Map/Worlds/IWorld.h"
#include "Game/Map/Worlds/IslandManager.h"
#include "Game/Pets/IPetAvatarManager.h"
#include "Game/Player/ILevelProgression.h"
#include "Game/Player/User.h"
#include "Game/RainbowRun/IRainbowRunTrackerModel.h"
#include "Game/UI/RegisteredUIComponent.h"

#include "Engine/Services/BlockadeService.h"
#include "Engine/Services/EventService.h"
#include "Engine/UI/Screens/IUserInterfaceService.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

using namespace Norvex;

// --- The arrows ---

void IslandButtonPagination::OnCreated() {
    AbstractBindableComponent::OnCreated();
    // Added at creation and not in Bind, so the arrow is freed for the next tap whether or not it
    // is bound when the map becomes ready.
    Services::Event()->AddEventHandler<MapReady>(this, &IslandButtonPagination::OnMapReady);
}

void IslandButtonPagination::OnPointerClick(PointerEvent &) {
    // The order of the two tests matters. While input is blocked, the exchange isn't reached, so
    // such a tap doesn't use up the arrow's single click. Otherwise the first tap finds false,
    // stores true and acts; a second one finds true and is dropped until OnMapReady.
    if (!Services::Blockade()->IsBlocked(BlockadeType::Input) && !std::exchange(interacted, true))
        OnClick();
}

void BackIslandButton::Bind() {
    if (islandPagination)
        Host()->SetActive(islandPagination->HasPrevious());
}

void BackIslandButton::OnClick() {
    if (islandPagination)
        islandPagination->LoadPrevious();
}

void ForwardIslandButton::Bind() {
    // The last page can move while the arrow is on screen, so a hidden arrow must be able to
    // appear without a new Bind.
    handlers.Add<MaxEpisodesChanged>(this, &ForwardIslandButton::ShowIfThereIsMore);
    ShowIfThereIsMore();
}

void ForwardIslandButton::Unbind() { handlers.Remove(); }

void ForwardIslandButton::ShowIfThereIsMore() {
    if (islandPagination)
        Host()->SetActive(islandPagination->HasNext());
}

void ForwardIslandButton::OnClick() {
    if (islandPagination)
        islandPagination->LoadNext();
}

// --- The name ---

void IslandNameBinder::Bind() {
    const auto world = ServiceRef<IUserInterfaceService>()->ComponentRegistry().Get<AbstractWorld>(
        ScreenOrientation::AutoRotation, UIComponentRegistryKey::Island);
    std::string name = world ? world->DisplayName() : "";
    // Returning here leaves the label with the text it already had; it isn't cleared.
    if (name.empty() || ServiceRef<User>()->GetComponent<ILevelProgressionManager>()->IsSideContentActive())
        return;
    // With debugging enabled, an island named "Harbor" with the id 3 is shown as "Harbor [3]".
    if (const ServiceRef<IDebugService> debug; debug && debug->Enabled())
        name += Format(" [{0}]", world->Id());
    islandName->SetText(name);
}

static bool PlayerHasAPet() {
    // A missing pet service or unlock module counts as having no pet.
    const ServiceRef<IPetAvatarManager> pets;
    const auto *unlocks = pets ? pets->GetModule<IPetUnlockModule>() : nullptr;
    return unlocks && unlocks->IsAnyPetUnlocked();
}

void IslandNameBanner::Bind() {
    const AbstractWorld *world = ServiceRef<IslandManager>()->CurrentIsland();
    if (world && world->Type() == WorldType::RAINBOW_RUN) {
        ShowOnly((IRainbowRunTrackerModel::IsAnyActive() ? rainbowRunTrackerView : rainbowRunView).Get());
        HideBanner();
    } else {
        ShowOnly(defaultView.Get());
    }
    // With a pet already unlocked, the banner goes at once and there is no award left to wait for.
    if (PlayerHasAPet())
        return HideBanner();
    if (_islandBanner)
        _islandBanner->SetEnabled(true);
    // Must come after the call of HideBanner for the rainbow run above, because HideBanner removes
    // the handlers.
    handlers.Add<PetAwarded>(this, &IslandNameBanner::HideBanner);
}

void IslandNameBanner::Unbind() {
    // Null matches none of the views that exist, so this hides all three.
    ShowOnly(nullptr);
    handlers.Remove();
}

void IslandNameBanner::ShowOnly(const CanvasView *shown) const {
    for (const Ref<CanvasView> &view : {defaultView, rainbowRunView, rainbowRunTrackerView}) {
        if (view)
            view.Get() == shown ? view->ShowView() : view->HideView();
    }
}

void IslandNameBanner::HideBanner() {
    for (const Ref<Graphic> &part : {_islandBanner, _cloud}) {
        if (part)
            part->SetEnabled(false);
    }
    // Once the banner is hidden, a further award has nothing to change. Bind subscribes again if
    // needed.
    handlers.Remove();
}

void IslandButtonPagination::Describe(TypeDescription<IslandButtonPagination> type) {
    type.Base<AbstractBindableComponent>();
}
void BackIslandButton::Describe(TypeDescription<BackIslandButton> type) {
    type.Base<IslandButtonPagination>().Fields<&BackIslandButton::islandPagination>();
}
void ForwardIslandButton::Describe(TypeDescription<ForwardIslandButton> type) {
    type.Base<IslandButtonPagination>().Fields<&ForwardIslandButton::islandPagination>();
}
void IslandNameBinder::Describe(TypeDescription<IslandNameBinder> type) {
    type.Base<AbstractBindableComponent>().Fields<&IslandNameBinder::islandName>();
}
void IslandNameBanner::Describe(TypeDescription<IslandNameBanner> type) {
    type.Base<AbstractBindableComponent>()
        .Fields<&IslandNameBanner::defaultView, &IslandNameBanner::rainbowRunView,
                &IslandNameBanner::rainbowRunTrackerView, &IslandNameBanner::_islandBanner,
                &IslandNameBanner::_cloud>();
}
// The arrows' base class isn't registered here: its OnClick is pure virtual, so it can't be
// created by itself. Its Describe serves as the base of the two arrows' descriptions.
DESCRIBED_TYPE(BackIslandButton, "Tarrowby.BackIslandButton")
DESCRIBED_TYPE(ForwardIslandButton, "Tarrowby.ForwardIslandButton")
DESCRIBED_TYPE(IslandNameBinder, "Tarrowby.IslandNameBinder")
DESCRIBED_TYPE(IslandNameBanner, "Tarrowby.IslandNameBanner")

}
