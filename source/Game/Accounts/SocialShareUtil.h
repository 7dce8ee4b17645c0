#pragma once

#include "Engine/Services/IFacebookService.h"
#include "Foundation/Value.h"

namespace Tarrowby {

// Posts a link about the player's current level to the social network.
struct SocialShareUtil {
    // Shares a link to the story `id`. The link's parameters are GlobalParams() and `data`, which may be null. The
    // player may be asked to log in. If he doesn't, or sharing isn't available, the callback is never called.
    static void Share(const std::string &id, const std::string &toId, const Dictionary &data,
                      Norvex::IFacebookService::ShareCallback callback);

    static Dictionary GlobalParams();
    // The format of the links that Share posts. {0} is replaced by Share's `id` and the link's parameters.
    static std::string OGUrl();
    static int32_t CurrentLevel();
};

}
