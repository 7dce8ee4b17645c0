#pragma once

#include "Foundation/Signal.h"

#include <string>

namespace Hostside {
class SceneObject;
class Transform;
}

namespace Tarrowby {

// One of the airships that a player can fly.
struct AirshipDefinitionBase {
    virtual ~AirshipDefinitionBase() = default;

    // Also the key of its name in the texts.
    std::string AirshipKey;
};

struct WendalAirshipDefinition final : AirshipDefinitionBase {
    // The challenge whose prize it is, or -1.
    int32_t ChallengeIndex = -1;
    std::string FlavorTextKey;
};

class IAirshipService {
public:
    using Instantiated = Delegate<void(const std::string &key, Hostside::SceneObject &instance)>;

    virtual ~IAirshipService() = default;

    // The one that the player has chosen; it is saved.
    virtual std::string UserAirshipKey() const = 0;
    virtual void SetUserAirshipKey(const std::string &key) = 0;
    // The model's AirshipBehaviour knows its definition. There is no call once the parent is gone.
    virtual void InstantiateAirship(const std::string &key, Instantiated callback, Hostside::Transform &parent) = 0;
    // The one that flies over the present island, or none.
    virtual Hostside::Transform *IslandAirship() const { return nullptr; }
};

}
