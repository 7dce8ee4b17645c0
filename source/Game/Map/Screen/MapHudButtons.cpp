/*
 * Turns taps on the map's play, coins and hearts buttons into events. The buttons open nothing
 * themselves: they dispatch a request, and whoever handles it starts the level or opens the store.
 * Coins and hearts ignore taps while input is blocked. Hearts can also make a detour through the
 * campaign manager before the store is requested.
 */
#include "Game/Map/Screen/MapHudButtons.h"

#include "Game/Campaigns/ICRMv3Manager.h"
#include "Game/Configuration/Constants/StoreConstants.h"
#include "Game/Events/LevelFlowEvents.h"
#include "Game/Events/StoreEvents.h"
#include "Game/Map/IMapPages.h"
#include "Game/Player/Inventory.h"
#include "Game/Player/User.h"

#include "Engine/Services/BlockadeService.h"
#include "Engine/Services/EventService.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

// The entry point travels with the request, so its receiver can tell which button the player came
// from.
static void RequestStoreFromHud(std::string_view store, std::string_view entryPoint) {
    RequestStoreOpen request;
    request.Type = store;
    request.EntryPoint = entryPoint;
    Services::Event()->Dispatch(request);
}

void PlayHudButton::OnPointerClick(PointerEvent &) { Services::Event()->Dispatch<PlayLevel>(); }

void CoinsButton::OnPointerClick(PointerEvent &) {
    if (!Blockade().IsBlocked(BlockadeType::Input))
        RequestStoreFromHud(Store::Type::MAIN, Store::StoreEntryPoints::COINS);
}

void HeartsButton::OnPointerClick(PointerEvent &) {
    if (Blockade().IsBlocked(BlockadeType::Input))
        return;
    const ICurrency &hearts = *ServiceRef<User>()->GetComponent<Inventory>()->GetCurrency(Store::Currencies::HEARTS);
    // The campaign is tried only if the player has no heart left and the manager exists. With 0
    // hearts the trigger is checked first; with 1 or more the store is requested directly.
    if (const ServiceRef<ICRMv3Manager> campaigns; campaigns && hearts.Quantity() < 1)
        campaigns->CheckTrigger("out_of_lives", {this, [this] {
                                                     // The callback may run later than the tap, so it
                                                     // checks again that the player is still at the map.
                                                     // Otherwise the store could open over something
                                                     // else.
                                                     if (IMapPages::IsPlayerStillAtTheMap())
                                                         OpenLivesStore();
                                                 }});
    else
        OpenLivesStore();
}

void HeartsButton::OpenLivesStore() { RequestStoreFromHud(Store::Type::HEARTS, Store::StoreEntryPoints::LIVES); }

void PlayHudButton::Describe(TypeDescription<PlayHudButton> type) { type.Base<Component>(); }
void CoinsButton::Describe(TypeDescription<CoinsButton> type) { type.Base<Component>(); }
void HeartsButton::Describe(TypeDescription<HeartsButton> type) { type.Base<Component>(); }
DESCRIBED_TYPE(PlayHudButton, "Tarrowby.PlayHudButton")
DESCRIBED_TYPE(CoinsButton, "Tarrowby.CoinsButton")
DESCRIBED_TYPE(HeartsButton, "Tarrowby.HeartsButton")

}
