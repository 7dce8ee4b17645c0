/*
 * Falls back step by step to a name that can be shown: a team's to a part of its id, a player's
 * first to his loaded profile, if no name is given, and then to a fallback for his id.
 */
#include "Game/Teams/ClubsNameUtil.h"

#include "Game/Profile/PlayerProfileUtil.h"
#include "Game/Profile/WendalPlayerProfileWrapper.h"
#include "Game/UI/Text/LabelTextUtility.h"

#include "Engine/Services/Services.h"

namespace Tarrowby {

std::string ClubsNameUtil::GetClubName(const Ref<Label> &label, std::string_view id, std::string_view name) {
    return name.empty() || LabelTextUtility::IsForeignName(label, name) ? MakeClubNameWithPartialId(id)
                                                                        : std::string(name);
}

std::string ClubsNameUtil::MakeClubNameWithPartialId(std::string_view id) {
    // An id of "ab12-cd34" gives "Club ab12". Without a dash, the whole id is used.
    return std::string("Club ").append(id.substr(0, id.find('-')));
}

std::string ClubsNameUtil::SetPlayerName(const Ref<Label> &label, std::string_view name, const std::string &playerId) {
    std::string shown(name);
    if (shown.empty()) {
        const Norvex::ServiceRef<WendalPlayerProfileWrapper> profiles;
        if (const PlayerPtr profile = profiles ? profiles->TryGetPlayerInstant(playerId) : nullptr)
            shown = profile->DisplayName;
    }
    // A name taken from the profile is tested as well, since the label may not be able to show it
    // either.
    if (shown.empty() || LabelTextUtility::IsForeignName(label, shown))
        shown = PlayerProfileUtil::GetFallbackUIDisplayName(playerId);
    if (label)
        label->SetText(shown);
    return shown;
}

}
