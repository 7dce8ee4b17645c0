#pragma once

#include "ClubsSdk/Documents/Club.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

// The names of teams and players in a label. A name that the label's fonts can't show is replaced by one made of the
// id.
struct ClubsNameUtil {
    static std::string GetClubName(const Ref<Label> &label, std::string_view id, std::string_view name);
    static std::string GetClubName(const Ref<Label> &label, const Kelvane::ClubsSdk::ClubInfo &clubInfo) {
        return GetClubName(label, clubInfo.Id, clubInfo.InfoAttributes.Name);
    }
    static void SetClubName(const Ref<Label> &label, const Kelvane::ClubsSdk::ClubInfo &clubInfo) {
        label->SetText(GetClubName(label, clubInfo));
    }
    static std::string MakeClubNameWithPartialId(std::string_view id);

    // Without a name, uses that of the profile if it is loaded already. Shows the result in the label, which may be
    // null.
    static std::string SetPlayerName(const Ref<Label> &label, std::string_view name, const std::string &playerId);
};

}
