#pragma once

#include "Game/Accounts/IGameUser.h"

namespace Norvex {
class IFacebookUser;
}

namespace Tarrowby {

// A friend as he was last heard of, or somebody whom designers have made up.
struct GameUser final : IGameUser {
    // What the social network tells of a user; empty for null.
    static GameUser Of(const Norvex::IFacebookUser *user);

    std::string ID() const override { return id; }
    std::string FirstName() const override { return firstName; }
    std::string FullName() const override { return fullName; }
    std::string AirShipID() const override { return airshipId; }
    Picture UserPicture() const override;

    static void Describe(TypeDescription<GameUser> type);

    std::string id;
    std::string firstName;
    std::string fullName;
    std::string airshipId;
    // The first of these two that is set counts.
    std::string pictureUrl;
    WeakReference picture;
};

// The player himself. Every call returns his current values.
class LocalGameUser final : public IGameUser {
public:
    std::string ID() const override;
    std::string FirstName() const override { return OfNetwork().FirstName(); }
    std::string FullName() const override { return OfNetwork().FullName(); }
    std::string AirShipID() const override;
    Picture UserPicture() const override { return OfNetwork().UserPicture(); }

private:
    static GameUser OfNetwork();
};

}
