#pragma once

#include "Foundation/Signal.h"
#include "Hostside/Drawing/Sprite.h"

namespace Tarrowby {

// The name and the face of a simulated rival.
class IBotProfile {
public:
    virtual ~IBotProfile() = default;

    virtual int32_t Id() const = 0;
    virtual const std::string &DisplayName() const = 0;
    virtual bool ProfileSpriteLoaded() const = 0;
    // Calls back at once, or when the sprite has come. A callback that is passed twice meanwhile is called once.
    virtual void WhenProfileSpriteLoaded(Delegate<void(Sprite *)> callback) = 0;

    Signal<IBotProfile, Sprite *> OnProfileLoadComplete;

protected:
    void RaiseProfileLoadComplete(Sprite *sprite) { OnProfileLoadComplete.Raise(sprite); }
};

}
