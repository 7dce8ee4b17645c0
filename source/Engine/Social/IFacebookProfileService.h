#pragma once

#include "Engine/Services/Configuration/ConfigRoot.h"
#include "Engine/Services/IGameEvent.h"
#include "Engine/Utilities/Future.h"

#include <memory>
#include <string>
#include <vector>

namespace Hostside {
class Sprite;
}

// What the social network tells of the player and of those of his friends who play too.
namespace Norvex {

struct LoginCompleteEvent;
struct LogoutEvent;

class IFacebookPictureData : public IFromObject {
public:
    virtual int32_t Width() const = 0;
    virtual int32_t Height() const = 0;
    virtual bool IsSilhouette() const = 0;
    virtual const std::string &URL() const = 0;
};

// Both are none until it has read an answer with a picture.
class IFacebookPicture : public IFromObject {
public:
    virtual const IFacebookPictureData *Data() const = 0;
    // Whoever downloads the picture completes it.
    virtual std::shared_ptr<Future<Ref<Hostside::Sprite>>> Sprite() const = 0;
};

// What was not told is empty, or none.
class IFacebookUser : public IFromObject {
public:
    virtual const std::string &ID() const = 0;
    virtual const std::string &FullName() const = 0;
    virtual const std::string &FirstName() const = 0;
    virtual const std::string &Email() const = 0;
    virtual const IFacebookPicture *Picture() const = 0;
};
using FacebookUserPtr = std::shared_ptr<const IFacebookUser>;

class IFacebookFriends : public IFromObject {
public:
    // In the order of the answer; none where that had no list.
    virtual const std::vector<FacebookUserPtr> *Friends() const = 0;
    virtual const std::vector<std::string> &IDs() const = 0;
    // None for somebody else.
    virtual FacebookUserPtr operator[](std::string_view id) const = 0;
    // With those who don't play.
    virtual int64_t TotalNumberOfFriends() const = 0;
};

// These two come after every login, in either order, and also with the answer to a request that has failed.
struct ProfilePopulatedEvent : GameEvent<ProfilePopulatedEvent> {
    Dictionary Data = nullptr;
};
struct FriendsPopulatedEvent : GameEvent<FriendsPopulatedEvent> {
    Dictionary Data = nullptr;
};

class IFacebookProfileService {
public:
    virtual ~IFacebookProfileService() = default;

    virtual bool IsFriendsInited() const = 0;
    virtual void SetIsFriendsInited(bool value) = 0;
    // Each is none before its answer has come, and after a log-out.
    virtual FacebookUserPtr User() const = 0;
    virtual std::shared_ptr<const IFacebookFriends> Friends() const = 0;

    virtual void OnLoginComplete(const LoginCompleteEvent &event) = 0;
    virtual void OnLogout(const LogoutEvent &event) = 0;
    virtual void PopulateProfile(const Dictionary &data) = 0;
    virtual void PopulateFriends(const Dictionary &data) = 0;
    // The fields that are asked for of each user.
    virtual std::vector<std::string> GetUserValues() = 0;
};

}
