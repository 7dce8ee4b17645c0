/*
 * Makes the game's users from those of the social network and answers for the local player from
 * the running services. Missing services or profile parts lead to empty values, so callers need no
 * checks of their own for them.
 */
#include "Game/Friends/Scores/GameUsers.h"

#include "Game/Player/User.h"

#include "Engine/Services/IFacebookService.h"
#include "Engine/Services/Services.h"
#include "Engine/Social/IFacebookProfileService.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

GameUser GameUser::Of(const IFacebookUser *user) {
    GameUser made;
    // A null user gives a blank one, which GameFriends::Add relies on for friends the network
    // doesn't know.
    if (!user)
        return made;
    made.id = user->ID();
    made.firstName = user->FirstName();
    made.fullName = user->FullName();
    // The picture and its data can each be missing; the URL then stays empty.
    if (user->Picture() && user->Picture()->Data())
        made.pictureUrl = user->Picture()->Data()->URL();
    return made;
}

IGameUser::Picture GameUser::UserPicture() const {
    // The network's picture takes precedence. Otherwise the picture field is used, provided its
    // GUID isn't empty.
    if (!pictureUrl.empty())
        return SocialPicture{pictureUrl};
    return picture.GUID().empty() ? Picture() : picture;
}

void GameUser::Describe(TypeDescription<GameUser> type) {
    type.Field<&GameUser::id>("id")
        .Field<&GameUser::firstName>("firstName")
        .Field<&GameUser::fullName>("fullName")
        .Field<&GameUser::airshipId>("airshipId")
        .Field<&GameUser::picture>("picture");
}

// Empty both without the service and while it has no id.
std::string LocalGameUser::ID() const { return Services::Facebook() ? Services::Facebook()->ID().value_or("") : ""; }

std::string LocalGameUser::AirShipID() const { return ServiceRef<User>()->CurrentAirship(); }

GameUser LocalGameUser::OfNetwork() {
    const ServiceRef<IFacebookProfileService> profile;
    return GameUser::Of(profile ? profile->User().get() : nullptr);
}

}
