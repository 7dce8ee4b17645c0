/*
 * Answers who the local player is, and derives names, hashes and a sort order from players' ids. A
 * missing account or client gives an empty id or an empty profile, so callers needn't check for
 * null. The made-up names and the sort share one helper that cuts off the end of an id.
 */
#include "Game/Profile/PlayerProfileUtil.h"

#include "Game/Accounts/PlayerInfoHelper.h"

#include "Engine/Services/Services.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Format.h"
#include "Foundation/Text.h"
#include "Hostside/Device/Device.h"
#include "WendalPlayerProfileSdk/IWendalPlayerProfile.h"

namespace Tarrowby {

namespace {
constexpr size_t idLettersInName = 6;

std::string_view EndOfPlayerId(std::string_view id) {
    // The minimum keeps the start from wrapping below zero: "player123456" gives "123456", while
    // "abc" is returned whole.
    return id.substr(id.size() - std::min(id.size(), idLettersInName));
}
}

std::string PlayerProfileUtil::LocalPlayerId() {
    const auto account = PlayerInfoHelper::PlayerInfo();
    return account ? account->PlayerId() : "";
}

int32_t PlayerProfileUtil::HashOfId(std::string_view playerId) {
    const std::u16string units = ToUtf16(playerId);
    // Units at even and odd places feed separate halves, and a zero unit ends the loop. The sums
    // are unsigned because they are meant to wrap. An empty id skips the loop and gives 371857150.
    uint32_t hashes[] = {5381, 5381};
    for (size_t place = 0; place < units.size() && units[place] != 0; ++place)
        hashes[place % 2] = (hashes[place % 2] * 33) ^ units[place];
    return int32_t(hashes[0] + hashes[1] * 1566083941u);
}

bool PlayerProfileUtil::IsSignedIn() {
    const auto account = PlayerInfoHelper::PlayerInfo();
    return account && account->Authenticated();
}

PlayerPtr PlayerProfileUtil::StoredProfile() {
    const Norvex::ServiceRef<Kelvane::WendalPlayerProfileSdk::IWendalPlayerProfile> client;
    return client ? client->MyPlayer() : std::make_shared<const PlayerProfile>();
}

std::string PlayerProfileUtil::GetUIDisplayName(const PlayerProfile &player) {
    return player.DisplayName.empty() ? GetFallbackUIDisplayName(player.Id) : player.DisplayName;
}

std::string PlayerProfileUtil::GetFallbackUIDisplayName(std::string_view playerId) {
    // The hash is made unsigned before the remainder is taken, since a negative one would bring a
    // minus sign into the name. A hash of 371857150 gives "857150", and 1000042 gives "000042".
    std::string mark(EndOfPlayerId(playerId));
    // Digits made of the device's identifier. Real random digits would give a player without a connection another name
    // each time he looks.
    if (mark.size() < idLettersInName)
        mark = Format("{0:000000}", uint32_t(HashOfId(Device::UniqueId().append(playerId))) % 1'000'000);
    return Norvex::Services::Translation()->Translate("player_display_name_id", mark);
}

// Players without a name are sorted by the letters of their made-up names, without the random digits, which would
// derail the sort.
int32_t PlayerProfileUtil::CompareFriendNames(std::string_view nameA, std::string_view nameB, std::string_view idA,
                                              std::string_view idB) {
    if (nameA.empty() != nameB.empty())
        return nameA.empty() ? 1 : -1;
    // Here both names are empty or both are filled. Only the sign of the result counts.
    return nameA.empty() ? EndOfPlayerId(idA).compare(EndOfPlayerId(idB)) : nameA.compare(nameB);
}

}
