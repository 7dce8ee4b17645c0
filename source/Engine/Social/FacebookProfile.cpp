/*
 * Requests the player's profile and friends after a login and turns the answers into typed
 * records. Both requests ask for the same fields, which GetUserValues derives from the configured
 * user type. Each answer is stored first and then sent on, unconverted, in an event of its own.
 * The installer supplies the record types and the limit on friends.
 */
#include "Engine/Social/FacebookProfile.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/IFacebookService.h"
#include "Engine/Services/Launch/AssetInstaller.h"
#include "Engine/Services/SocialNetworkEvents.h"
#include "Engine/Utilities/FromObjectUtils.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Foundation/Text.h"

namespace Norvex {

FacebookProfile::FacebookProfile(IFacebookService &service, EventService &bus, const Config &config)
    : service(service), bus(bus), config(config) {
    bus.AddEventHandler<LoginCompleteEvent>(this, &FacebookProfile::OnLoginComplete);
    bus.AddEventHandler<LogoutEvent>(this, &FacebookProfile::OnLogout);
}

void FacebookProfile::OnLoginComplete(const LoginCompleteEvent &) {
    const std::string fields = Join(",", GetUserValues());
    // Nothing ties the two answers together, so a handler of one event can't rely on the other
    // record being there yet.
    service.CallAPI(Format(PROFILE_REQUEST_FORMAT, fields), HTTPMethod::GET, {this, &FacebookProfile::PopulateProfile});
    // With the fields "id,name" and a limit of 500 this asks for
    // "/me/friends?fields=id,name&limit=500".
    service.CallAPI(Format(FRIENDS_REQUEST_FORMAT, fields, config.friendsLimit), HTTPMethod::GET,
                    {this, &FacebookProfile::PopulateFriends});
}

void FacebookProfile::OnLogout(const LogoutEvent &) {
    user = nullptr;
    friends = nullptr;
    isFriendsInited = false;
}

void FacebookProfile::PopulateProfile(const Dictionary &data) {
    user = FromObjectUtils::FromObject<IFacebookUser>(data, *config.userType);
    ProfilePopulatedEvent event;
    event.Data = data;
    bus.Dispatch(event);
}

void FacebookProfile::PopulateFriends(const Dictionary &data) {
    // Stored before the event goes out, because BackendFriendsHandler, for one, reads the ids
    // through Friends() and not from the event.
    friends = FromObjectUtils::FromObject<IFacebookFriends>(data, *config.friendsType);
    // An empty list still counts as inited; an answer without a list doesn't, since Friends() is
    // null then.
    isFriendsInited = friends->Friends() != nullptr;
    FriendsPopulatedEvent event;
    event.Data = data;
    bus.Dispatch(event);
}

std::vector<std::string> FacebookProfile::GetUserValues() {
    if (!userValues.empty())
        return userValues;
    const std::string picture = Format(PICTURE_DIMENSIONS_FORMAT, PICTURE_WIDTH, PICTURE_WIDTH);
    // Goes up through the base types, so a subclass of FacebookUser only has to describe its
    // additional fields. FacebookUser itself contributes id, name, first_name, email and, in place
    // of picture, "picture.width(128).height(128)".
    for (const Type *type = config.userType; type; type = type->BaseType()) {
        for (const Field &field : type->Fields())
            userValues.push_back(field.name == "picture" ? picture : field.name);
    }
    return userValues;
}

class FacebookProfileInstaller final : public AbstractServiceInstaller<IFacebookProfileService, FacebookProfile> {
public:
    static void Describe(TypeDescription<FacebookProfileInstaller> type) {
        type.Base<AbstractServiceInstaller>()
            .Field<&FacebookProfileInstaller::userType>("userType")
            .Field<&FacebookProfileInstaller::friendsType>("friendsType")
            .Field<&FacebookProfileInstaller::friendsLimit>("friendsLimit");
    }

private:
    // Both types are required here, before a profile service uses them to read answers.
    void SetConfigurationObject() override {
        *Services().GetServiceConfigurationObject<IFacebookProfileService, FacebookProfile::Config>() = {
            &Require(userType, "userType"), &Require(friendsType, "friendsType"), friendsLimit};
    }

    // These names must match the ones that FacebookRecords.cpp registers with DESCRIBED_TYPE.
    const Type *userType = Type::Find("Norvex.FacebookUser");
    const Type *friendsType = Type::Find("Norvex.FacebookFriends");
    int32_t friendsLimit = 500;
};

void FacebookProfile::Describe(TypeDescription<FacebookProfile> type) {
    type.Interface<IFacebookProfileService>().Constructor<IFacebookService &, EventService &, const Config &>().Mark(
        ServiceConfigurationAttribute::Of<Config>());
}
void InertFacebookProfile::Describe(TypeDescription<InertFacebookProfile> type) {
    type.Interface<IFacebookProfileService>().Constructor<Services &, const FacebookProfile::Config &>().Mark(
        ServiceConfigurationAttribute::Of<FacebookProfile::Config>());
}
DESCRIBED_TYPE(FacebookProfile, "Norvex.FacebookProfile")
DESCRIBED_TYPE(InertFacebookProfile, "Norvex.InertFacebookProfile")
DESCRIBED_TYPE(FacebookProfileInstaller, "Norvex.FacebookProfileInstaller")

}
