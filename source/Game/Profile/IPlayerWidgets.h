#pragma once

#include <string>

// The components that show who a player is.
namespace Tarrowby {

class IPlayerWidget {
public:
    virtual ~IPlayerWidget() = default;

    // With the profile as it is now.
    virtual void SetupWithLocalPlayer() = 0;
    // It fetches the profile itself.
    virtual void SetupWithPlayerId(const std::string &playerId) = 0;
    virtual void SetVisible(bool isVisible) = 0;
    virtual void CleanupListeners() = 0;
};

class IPlayerImageComponent : public IPlayerWidget {
public:
    // To the look of nobody.
    virtual void ResetImage() = 0;
};

class IPlayerFrameComponent : public IPlayerWidget {
public:
    virtual void ResetFrame() = 0;
};

}
