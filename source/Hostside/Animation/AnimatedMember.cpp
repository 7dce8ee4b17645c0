/*
 * Finds a value on a scene object by name, then reads, writes and blends it as up to four floats.
 * Find works out once how the value is reached (through the transform, a field's memory or a
 * property) and which of its numbers are meant. Get and Set follow that and go through GetAll and
 * SetAll, which handle the whole value, so that "color.a" can change alone. Sprites aren't
 * numbers: only SetSprite writes them.
 */
#include "Hostside/Animation/AnimatedMember.h"

#include "Foundation/FieldType.h"
#include "Hostside/Scene/Transform.h"

#include <algorithm>

namespace Hostside {

namespace {

Vector3 AsVector(const Numbers &value) { return {value[0], value[1], value[2]}; }
Numbers AsNumbers(const Vector3 &vector) { return {vector.x, vector.y, vector.z, 0}; }

// How many floats the type consists of; 0 for a type with anything else in it.
int CountFloats(const std::type_info &type) {
    // Values of these types are copied as raw floats to and from Numbers, so a type listed here
    // must hold nothing but floats, at most four.
    static constexpr std::pair<const std::type_info &, int> counts[] = {
        {typeid(float), 1}, {typeid(Vector2), 2}, {typeid(Vector3), 3}, {typeid(Vector4), 4}, {typeid(Color), 4}};
    const auto found = std::ranges::find_if(counts, [&](const auto &entry) { return entry.first == type; });
    return found == std::end(counts) ? 0 : found->second;
}

}

AnimatedMember AnimatedMember::Find(SceneObject &object, std::string_view name) {
    // "SpriteRenderer.color" names the class of the component, "position.x" only a part of the value.
    const size_t dot = name.find('.');
    const std::string_view className = name.substr(0, dot);
    const auto isNamed = [&](const std::unique_ptr<Component> &component) {
        return dot != std::string_view::npos && Type::OfObject(*component).Name() == className;
    };
    // The first component of the named class settles the search: if it lacks the member, the
    // result is empty and no other component is tried.
    const auto named = std::ranges::find_if(object.Components(), isNamed);
    if (named != object.Components().end())
        return Find(**named, name.substr(dot + 1));

    // The order of the components decides when several have a member of this name.
    for (const std::unique_ptr<Component> &component : object.Components()) {
        if (const AnimatedMember member = Find(*component, name))
            return member;
    }
    // "alpha" means the alpha of a component's colour.
    return name == "alpha" ? Find(object, "color.a") : AnimatedMember();
}

AnimatedMember AnimatedMember::Find(Component &component, std::string_view name) {
    const size_t dot = name.find('.');
    const std::string_view field = name.substr(0, dot);
    AnimatedMember member;
    member.owner = &component;
    if (name == "enabled") {
        member.access = Access::Enabled;
        member.size = 1;
    } else if (dynamic_cast<Transform *>(&component)) {
        static constexpr std::pair<std::string_view, Access> placement[] = {{"position", Access::Position},
                                                                            {"rotation", Access::Rotation},
                                                                            {"scale", Access::Scale},
                                                                            {"active", Access::Active}};
        const auto own = std::ranges::find(placement, field, &std::pair<std::string_view, Access>::first);
        member.access = own == std::end(placement) ? Access::None : own->second;
        member.size = member.access == Access::Active ? 1 : 3;
    }
    // A transform also gets here if the name is none of its own four, and is then searched like
    // other components.
    if (!member) {
        const Instance instance = Instance::Of(component);
        const Place place = instance.Find(field);
        const Foundation::Property *property = place ? nullptr : instance.Class().FindProperty(field);
        if (!place && !(property && property->set))
            return {};
        member.access = place ? Access::Field : Access::Property;
        // A property is called with the address of the part of the object that its declaring class
        // describes, a field is reached at its own address.
        member.address = place ? place.address : instance.Class().Cast(instance.Address(), *property->declarer);
        member.property = property;
        if (!member.SetType(place ? *place.type : *property->type))
            return {};
    }
    member.count = member.size;
    return dot == std::string_view::npos || member.Narrow(name.substr(dot + 1)) ? member : AnimatedMember();
}

bool AnimatedMember::SetType(const FieldType &fieldType) {
    const std::type_info &info = fieldType.Info();
    type = &fieldType;
    size = uint8_t(CountFloats(info));
    if (size > 0)
        return true;
    if (type == &FieldType::Of<Ref<Sprite>>()) {
        content = Content::Sprite;
        return true;
    }
    content = Content::Plain;
    size = 1;
    return info == typeid(double) || info == typeid(int) || info == typeid(bool) || EnumType::Find(info);
}

bool AnimatedMember::Narrow(std::string_view component) {
    // Both spellings share their places: "y" is found at 1 and "g" at 5, and 5 % 4 is 1 too. "a"
    // gives 3, which a colour has but a Vector3 hasn't. The length is checked first because find
    // would also accept "xy" or an empty text.
    const size_t place = component.size() == 1 ? std::string_view("xyzwrgba").find(component) : std::string_view::npos;
    if (size < 2 || place == std::string_view::npos || place % 4 >= size)
        return false;
    first = uint8_t(place % 4);
    count = 1;
    return true;
}

// An int is no switch: it may pass through values between, which SetAll rounds.
bool AnimatedMember::IsSwitch() const {
    return access == Access::Active || access == Access::Enabled ||
           (content == Content::Plain && (type->Info() == typeid(bool) || EnumType::Find(type->Info())));
}

// Uses the owner unchecked, so callers must test it first, as Get and Set do.
Numbers AnimatedMember::GetAll() const {
    Numbers value{};
    switch (access) {
    case Access::None:
        break;
    case Access::Active:
        value[0] = owner->Host()->IsActiveSelf();
        break;
    case Access::Enabled:
        value[0] = owner->IsEnabled();
        break;
    case Access::Position:
        return AsNumbers(owner->GetTransform()->LocalPosition());
    case Access::Rotation:
        return AsNumbers(owner->GetTransform()->LocalEulerAngles());
    case Access::Scale:
        return AsNumbers(owner->GetTransform()->LocalScale());
    case Access::Field:
        if (content == Content::Floats)
            std::memcpy(value.data(), address, size * sizeof(float));
        else if (content == Content::Plain)
            value[0] = Convert<float>(type->Get(address));
        break;
    case Access::Property:
        // The array stands in for an object of the property's type, which works because such a
        // type is only a row of floats. SetAll does the reverse with type->Get.
        if (content == Content::Floats)
            type->Set(value.data(), property->get(address));
        else if (content == Content::Plain)
            value[0] = Convert<float>(property->get(address));
        break;
    }
    return value;
}

void AnimatedMember::SetAll(const Numbers &value) const {
    const auto plain = [&]() -> Value {
        // Ints, bools and enumerations get the nearest whole number, so 2.7 is written as 3.
        return type->Info() == typeid(double) ? Value(value[0]) : Value(Math::RoundToInt(value[0]));
    };
    switch (access) {
    case Access::None:
        break;
    case Access::Active:
        owner->Host()->SetActive(value[0] != 0);
        break;
    case Access::Enabled:
        owner->SetEnabled(value[0] != 0);
        break;
    case Access::Position:
        owner->GetTransform()->SetLocalPosition(AsVector(value));
        break;
    case Access::Rotation:
        owner->GetTransform()->SetLocalEulerAngles(AsVector(value));
        break;
    case Access::Scale:
        owner->GetTransform()->SetLocalScale(AsVector(value));
        break;
    case Access::Field:
        if (content == Content::Floats)
            std::memcpy(address, value.data(), size * sizeof(float));
        else
            type->Set(address, plain());
        // The write to memory runs no setter, so the component has to be told which field has
        // changed.
        owner->OnFieldAnimated(address);
        break;
    case Access::Property:
        property->set(address, content == Content::Floats ? type->Get(value.data()) : plain());
        break;
    }
}

Numbers AnimatedMember::Get() const {
    Numbers value{};
    if (owner && content != Content::Sprite) {
        const Numbers all = GetAll();
        std::copy_n(all.begin() + first, count, value.begin());
    }
    return value;
}

void AnimatedMember::Set(const Numbers &value) const {
    if (!owner || content == Content::Sprite)
        return;
    // For a part of a value, the other numbers are read first and written back. With a position of
    // (2, 5, 0), setting "position.y" to 7 writes (2, 7, 0).
    Numbers all = count == size ? value : GetAll();
    std::copy_n(value.begin(), count, all.begin() + first);
    SetAll(all);
}

void AnimatedMember::SetSprite(const Ref<Sprite> &sprite) const {
    if (!owner || content != Content::Sprite)
        return;
    if (access == Access::Property)
        return property->set(address, type->Get(&sprite));
    *static_cast<Ref<Sprite> *>(address) = sprite;
    owner->OnFieldAnimated(address);
}

Numbers AnimatedMember::Between(const Numbers &from, const Numbers &to, float part) const {
    Numbers value;
    for (size_t i = 0; i < value.size(); ++i) {
        // From 350 to 10 degrees the way is 20, so the middle is 360 and not 180.
        // ClipTrack::ValueAt differs: it follows the numbers as written, so that keys of 0 and 360
        // make a full turn.
        const float way = access == Access::Rotation ? Math::DeltaAngle(from[i], to[i]) : to[i] - from[i];
        value[i] = from[i] + way * part;
    }
    return value;
}

Numbers AnimatedMember::Spread(float number) const {
    // 90 becomes (0, 0, 90) for a whole rotation. For "rotation.x" alone the number must come
    // first, since Set takes a single number from there.
    if (access == Access::Rotation && count > 1)
        return {0, 0, number, 0};
    return {number, number, number, number};
}

bool AnimatedMember::operator==(const AnimatedMember &other) const {
    // Properties of one component can share an address, so the property itself is compared too.
    // The first index and the count tell "position.x" from "position".
    return owner == other.owner && access == other.access && address == other.address && property == other.property &&
           first == other.first && count == other.count;
}

}
