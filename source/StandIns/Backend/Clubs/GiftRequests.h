#pragma once

#include "StandIns/Backend/Frame.h"

namespace StandIns {

// Members of a club ask each other for gifts. A request is "active" until everything was given, then "completed". It is
// "redeemed" when its asker takes the gifts, even if some are still missing; then he can ask again.
//
// A player sees the requests of all current members of the club. All functions return requests as players receive them.
class GiftRequests : public Service {
public:
    explicit GiftRequests(Frame &frame);

    // The requests that the player sees, the oldest first.
    std::vector<Dictionary> SeenBy(const std::string &player);
    Dictionary Ask(const std::string &player, const Dictionary &attributes);
    Dictionary Give(const std::string &player, std::string_view id, int32_t amount);
    Dictionary Redeem(const std::string &player, std::string_view id);

private:
    void LetThemAsk(const std::string &team, const std::vector<std::string> &madeUp);
    void LetThemGive(const Dictionary &gift, const std::vector<std::string> &madeUp);

    Answer Search(const std::string &player, const Request &request);
    Dictionary Patch(const std::string &player, const Request &request);

    Dictionary Required(const std::string &player, std::string_view id);
    Dictionary Own(const std::string &player, std::string_view id);
    Dictionary Changed(const Dictionary &gift, const std::string &player);
};

}
