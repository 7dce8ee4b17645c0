#pragma once

#include "ClubsSdk/Documents/Club.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

// What teams and players are called in a label: what its fonts cannot show gets a name made of the id.
struct ClubsNameUtil {
    static std::string GetClubName(const Ref<Label> &label, std::string_view id, std::string_view name);
    static std::string GetClubName(const Ref<Label> &label, const Kelvane::ClubsSdk::ClubInfo &clubInfo) {
        return GetClubName(label, clubInfo.Id, clubInfo.InfoAttributes.Name);
    }
    static void SetClubName(const Ref<Label> &label, const Kelvane::ClubsSdk::ClubInfo &clubInfo) {
        label->SetText(GetClubName(label, clubInfo));
    }
    static std::string MakeClubNameWithPartialId(std::string_view id);

    // A player without a name has that of the profile, if it is there already. A label that exists shows the result.
    static std::string SetPlayerName(const Ref<Label> &label, std::string_view name, const std::string &playerId);
};

}
