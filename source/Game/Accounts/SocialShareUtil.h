#pragma once

#include "Engine/Services/IFacebookService.h"
#include "Foundation/Value.h"

namespace Tarrowby {

// Posts a link about the present level to the social network.
struct SocialShareUtil {
    // The link names the story of this id, with the data, which may be none, and the global parameters. The player is
    // asked to log in if need be. Nobody is called back where he does not, or where the network is not offered.
    static void Share(const std::string &id, const std::string &toId, const Dictionary &data,
                      Norvex::IFacebookService::ShareCallback callback);

    static Dictionary GlobalParams();
    // With a place for the story.
    static std::string OGUrl();
    static int32_t CurrentLevel();
};

}
