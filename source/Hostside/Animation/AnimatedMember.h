#pragma once

#include "Hostside/Animation/AnimationClip.h"
#include "Hostside/Scene/SceneObject.h"

#include <string_view>

namespace Hostside {

// One value on a scene object that animations change. It is found once by the name that clips use, then read and
// written in place. Once its component is destroyed it does nothing.
class AnimatedMember {
public:
    AnimatedMember() = default;
    // Returns the member with this name; empty if there is none, or if it can't be animated.
    static AnimatedMember Find(SceneObject &object, std::string_view name);
    static AnimatedMember Find(Component &component, std::string_view name);

    explicit operator bool() const { return access != Access::None; }
    // How many numbers the value has; 0 for a sprite.
    int Count() const { return count; }
    // Whether the value can't change gradually, such as a bool.
    bool IsSwitch() const;
    // The component that the member belongs to. The object's own "active" counts as a member of its transform.
    Component *Owner() const { return owner.Get(); }

    Numbers Get() const;
    void Set(const Numbers &value) const;
    void SetSprite(const Ref<Sprite> &sprite) const;

    // Interpolates between the two values, with `part` from 0 to 1. Angles take the shorter way round.
    Numbers Between(const Numbers &from, const Numbers &to, float part) const;
    // Turns a clip's single number into a whole value: the same number for x, y, z and w, or a rotation about z.
    Numbers Spread(float number) const;

    bool operator==(const AnimatedMember &other) const;

private:
    enum class Access : uint8_t { None, Active, Enabled, Position, Rotation, Scale, Field, Property };
    // Floats means one or more floats, one after the other in memory; Plain any other number, a bool or an enumeration.
    enum class Content : uint8_t { Floats, Plain, Sprite };

    bool SetType(const FieldType &fieldType);
    bool Narrow(std::string_view component);
    Numbers GetAll() const;
    void SetAll(const Numbers &value) const;

    Access access = Access::None;
    Content content = Content::Floats;
    // How many numbers the whole value has, and the index of the first one that is animated.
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
