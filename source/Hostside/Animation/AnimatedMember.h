#pragma once

#include "Hostside/Animation/AnimationClip.h"
#include "Hostside/Scene/SceneObject.h"

#include <string_view>

namespace Hostside {

// One value on a scene object that animations change: found once by the name that clips use, then read and written in
// place. Once its component has gone it does nothing.
class AnimatedMember {
public:
    AnimatedMember() = default;
    // None where the object or component has no such member, or one that cannot be animated.
    static AnimatedMember Find(SceneObject &object, std::string_view name);
    static AnimatedMember Find(Component &component, std::string_view name);

    explicit operator bool() const { return access != Access::None; }
    // How many numbers it has; none for a sprite.
    int Count() const { return count; }
    // It is one thing or another, with nothing between.
    bool IsSwitch() const;
    // The component it belongs to; for "active" the transform.
    Component *Owner() const { return owner.Get(); }

    Numbers Get() const;
    void Set(const Numbers &value) const;
    void SetSprite(const Ref<Sprite> &sprite) const;

    // Part of the way from one value to another; angles take the shorter way round.
    Numbers Between(const Numbers &from, const Numbers &to, float part) const;
    // A value that was written as one number, as it is meant here.
    Numbers Spread(float number) const;

    bool operator==(const AnimatedMember &other) const;

private:
    enum class Access : uint8_t { None, Active, Enabled, Position, Rotation, Scale, Field, Property };
    // Floats stand one behind the other; plain is every other number, bool or enumeration.
    enum class Content : uint8_t { Floats, Plain, Sprite };

    bool SetType(const FieldType &fieldType);
    bool Narrow(std::string_view component);
    Numbers GetAll() const;
    void SetAll(const Numbers &value) const;

    Access access = Access::None;
    Content content = Content::Floats;
    // The numbers of the whole value, and those that are meant.
    uint8_t size = 0;
    uint8_t first = 0;
    uint8_t count = 0;
    Ref<Component> owner;
    void *address = nullptr;
    const FieldType *type = nullptr;
    const Foundation::Property *property = nullptr;
};

}

using namespace Hostside;
