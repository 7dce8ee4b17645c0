/*
 * Picks a player's display name: the translated name for the local player, else a numbered guest
 * name, else his own, with a default for blank results.
 */
#include "Game/EventKit/Pvp/PVPUtilities.h"

#include "Engine/Services/Services.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Text.h"

namespace Tarrowby {

std::string PVPUtilities::SetPVPPlayerName(const IBasicPVPModel::UserData &user, std::string_view localPlayerNameKey,
                                           std::string_view guestNameKeyPrefix, std::string_view defaultNameKey,
                                           int32_t guestNameCount) {
    const auto texts = Norvex::Services::Translation();
    std::string name = user.Name();
    if (user.isLocalPlayer && !localPlayerNameKey.empty()) {
        name = texts->Translate(std::string(localPlayerNameKey));
    } else if (guestNameCount > 0 && !guestNameKeyPrefix.empty() && Contains(name, "pelloq")) {
        // The hash makes the choice repeatable: hash 17 with 5 names gives number 2. The check for
        // a positive count above prevents a division by zero.
        const std::string guest =
            texts->Translate(std::string(guestNameKeyPrefix) + ToText(user.hash % uint32_t(guestNameCount)));
        if (!guest.empty())
            name = guest;
    }
    return Trim(name).empty() ? texts->Translate(std::string(defaultNameKey)) : name;
}

}
