/*
 * Declares two interchangeable profile services with the same configuration: one that stores the
 * social network's answers, and one that stores only a flag. In the first, the login handler sends
 * requests, the Populate methods store their answers, and the getters return whatever is stored at
 * that moment.
 */
#pragma once

#include "Engine/Social/IFacebookProfileService.h"

namespace Norvex {

class EventService;
class IFacebookService;
class Services;

// Loads the player's profile and friends from the social network after every login, and forgets them at a log-out.
class FacebookProfile final : public IFacebookProfileService, public Target {
public:
    static constexpr std::string_view PROFILE_REQUEST_FORMAT = "/me?fields={0}";
    static constexpr std::string_view FRIENDS_REQUEST_FORMAT = "/me/friends?fields={0}&limit={1}";
    static constexpr std::string_view PICTURE_DIMENSIONS_FORMAT = "picture.width({0}).height({1})";
    // Used for the width and the height, so the picture is requested as a square.
    static constexpr int32_t PICTURE_WIDTH = 128;

    struct Config {
        // The classes that implement IFacebookUser and IFacebookFriends.
        const Type *userType = nullptr;
        const Type *friendsType = nullptr;
        // The largest number of friends to ask for.
        int32_t friendsLimit = 0;
    };

    FacebookProfile(IFacebookService &service, EventService &bus, const Config &config);

    bool IsFriendsInited() const override { return isFriendsInited; }
    void SetIsFriendsInited(bool value) override { isFriendsInited = value; }
    FacebookUserPtr User() const override { return user; }
    std::shared_ptr<const IFacebookFriends> Friends() const override { return friends; }

    void OnLoginComplete(const LoginCompleteEvent &event) override;
    void OnLogout(const LogoutEvent &event) override;
    void PopulateProfile(const Dictionary &data) override;
    void PopulateFriends(const Dictionary &data) override;
    std::vector<std::string> GetUserValues() override;

    static void Describe(TypeDescription<FacebookProfile> type);

private:
    // Both services are held by reference and must outlive this object.
    IFacebookService &service;
    EventService &bus;
    // A copy, so later changes to the configuration object have no effect here.
    const Config config;
    // Filled by the first call of GetUserValues and kept across log-outs, since it depends on the
    // user type and not on the player.
    std::vector<std::string> userValues;
    // Null until the profile has arrived, and again after a log-out.
    FacebookUserPtr user;
    // Shared, so a caller that still holds the record can go on using it after a log-out.
    std::shared_ptr<const IFacebookFriends> friends;
    bool isFriendsInited = false;
};

// For builds without the social network: does nothing.
class InertFacebookProfile final : public IFacebookProfileService {
public:
    InertFacebookProfile(Services &, const FacebookProfile::Config &) {}

    bool IsFriendsInited() const override { return isFriendsInited; }
    // The flag is kept even here, so callers read back what they have set.
    void SetIsFriendsInited(bool value) override { isFriendsInited = value; }
    // Null is also what FacebookProfile returns before a login, so callers need no special case
    // for this class.
    FacebookUserPtr User() const override { return nullptr; }
    std::shared_ptr<const IFacebookFriends> Friends() const override { return nullptr; }

    void OnLoginComplete(const LoginCompleteEvent &) override {}
    void OnLogout(const LogoutEvent &) override {}
    void PopulateProfile(const Dictionary &) override {}
    void PopulateFriends(const Dictionary &) override {}
    std::vector<std::string> GetUserValues() override { return {}; }

    static void Describe(TypeDescription<InertFacebookProfile> type);

private:
    bool isFriendsInited = false;
};

}
