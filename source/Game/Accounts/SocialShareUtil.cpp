/*
 * Posts a link to Facebook that combines a story id with the player's level and episode as query
 * parameters. Share first checks that the feature is on and the service exists. It then publishes
 * at once or hands the same step to a login and waits for its answer. The URL and the level are
 * read when the post is made, so they reflect the state after the login.
 */
#include "Game/Accounts/SocialShareUtil.h"

#include "Game/Configuration/SmallFeatureConfig.h"
#include "Game/Levels/LevelDataPayload.h"
#include "Game/Player/LevelUtil.h"

#include "CommonSdk/Data/Data.h"
#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/Configuration/EnvironmentData.h"
#include "Engine/Utilities/UriUtil.h"
#include "Foundation/Format.h"
#include "Hostside/Web/ServerRoot.h"

namespace Tarrowby {

using namespace Norvex;

void SocialShareUtil::Share(const std::string &id, const std::string &toId, const Dictionary &data,
                            IFacebookService::ShareCallback callback) {
    const auto facebook = Services::Facebook();
    const SmallFeatureConfig *features = Services::Config()->Get<SmallFeatureConfig>();
    if (!features || !features->facebookConnectEnabled || !facebook)
        return;
    // Captures by value, because id, toId and data are references that may be gone when a login
    // calls this.
    const auto publish = [=](bool isLoggedIn) {
        if (!isLoggedIn)
            return;
        const Dictionary parameters = data ? Kelvane::CommonSdk::Data::MergeData(GlobalParams(), data) : GlobalParams();
        // For the id "win", {0} becomes "win?" followed by the query string, so an id shouldn't
        // contain a question mark of its own.
        facebook->FeedShare({toId, Format(OGUrl(), id + "?" + UriUtil::QueryString(parameters))}, callback);
    };
    if (facebook->LoggedIn())
        publish(true);
    else
        facebook->LoginWithReadPermissions(publish);
}

Dictionary SocialShareUtil::GlobalParams() {
    const Dictionary parameters;
    parameters.Set("level_num", ToText(CurrentLevel()));
    parameters.Set("ep_num", ToText(LevelUtil::GetEpisodeFromLevel(CurrentLevel())));
    return parameters;
}

std::string SocialShareUtil::OGUrl() { return ServerRoot::Fill(ServiceRef<EnvironmentData>()->openGraph.url); }

int32_t SocialShareUtil::CurrentLevel() { return ServiceRef<ILevelDataPayload>()->CurrentLevel(); }

}
