#pragma once

#include <string>

namespace Hostside {
class SceneObject;
class Sprite;
}

namespace Tarrowby {

// An event that looks different each time. Each function may return null or an empty key.
class IThemedEvent {
public:
    virtual ~IThemedEvent() = default;
    virtual std::string GetEventImageKey() const = 0;
    virtual Hostside::SceneObject *GetCharacterTemplate() const = 0;
    virtual Hostside::Sprite *GetProgressBadgeBackingSprite() const = 0;
};

}
