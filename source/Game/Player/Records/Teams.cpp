/*
 * Stores changes to the player's team and league data and passes them on, the team's id to the
 * client's identifiers and other values through SendState.
 */
#include "Game/Player/Records/Teams.h"

#include "Game/Configuration/ClubsConfig.h"

#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/Services.h"
#include "GameServices/Client.h"

namespace Tarrowby {

using Norvex::Services;

// Puts the stored id through the setter so that the client's identifier is set from the start.
Teams::Teams() : StateComponent("teams") { SetClubId(ClubId()); }

void Teams::SetClubId(const StoredText &value) const {
    WriteStored<StoredText>(dict, "clubId", value);
    Services::Client()->SetIdentifier("teamId", value ? Value(*value) : Value());
}

void Teams::SetAndSend(std::string_view key, Value value) const {
    // Stored first, so that the state being sent already holds the new value.
    Set(key, std::move(value));
    SendState();
}

bool Teams::SearchesByLanguageAtFirst() { return Services::Config()->Get<ClubsConfig>()->searchByDeviceLanguage; }

void Leagues::DeleteSeasonData(std::string_view id) const {
    dict.Remove(id);
    SendState();
}

}
