#pragma once

#include "Engine/Services/IGameEvent.h"

// The sliding panel with the player's friends, and their pictures.
namespace Tarrowby {

struct HidingSocialPanelEvent : Norvex::GameEvent<HidingSocialPanelEvent> {};
struct CloseDropDownListSocialPanelEvent : Norvex::GameEvent<CloseDropDownListSocialPanelEvent> {
    // The instance id of the one object whose list stays open; 0 closes all.
    uint32_t dontCloseInstance = 0;
};
// The picture of a player who is on the screen has come.
struct KingOfTheIslandReadyEvent : Norvex::GameEvent<KingOfTheIslandReadyEvent> {};

}
