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

// The social network's data about the player, and about those of his friends who play, too.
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

// Data and Sprite return null until FromObject has read an answer with a picture.
class IFacebookPicture : public IFromObject {
public:
    virtual const IFacebookPictureData *Data() const = 0;
    // Completed by the code that downloads the picture.
    virtual std::shared_ptr<Future<Ref<Hostside::Sprite>>> Sprite() const = 0;
};

// Fields that the network didn't send are empty, or null.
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
    // The friends in the order of the answer; null if that had no list.
    virtual const std::vector<FacebookUserPtr> *Friends() const = 0;
    virtual const std::vector<std::string> &IDs() const = 0;
    // Returns null if the id belongs to no friend.
    virtual FacebookUserPtr operator[](std::string_view id) const = 0;
    // Counts the friends who don't play, too.
    virtual int64_t TotalNumberOfFriends() const = 0;
};

// These two events are sent after every login, in either order, even if the request has failed.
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
    // User and Friends are null until the answer has arrived, and after a log-out.
    virtual FacebookUserPtr User() const = 0;
    virtual std::shared_ptr<const IFacebookFriends> Friends() const = 0;

    virtual void OnLoginComplete(const LoginCompleteEvent &event) = 0;
    virtual void OnLogout(const LogoutEvent &event) = 0;
    virtual void PopulateProfile(const Dictionary &data) = 0;
    virtual void PopulateFriends(const Dictionary &data) = 0;
    // The fields that are requested for each user.
    virtual std::vector<std::string> GetUserValues() = 0;
};

}
