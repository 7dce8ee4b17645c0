/*
 * Reads and writes an object's members through their field or property descriptions, with Reflect
 * turning any Error raised on the way into a MessagePackException, and fills the indexed list of
 * members by name.
 */
#include "GameServices/msgpack/templates/Members.h"

#include "Foundation/Format.h"

namespace gs::msgpack {

template <typename Access>
static auto Reflect(Access access) {
    try {
        return access();
    } catch (const Error &error) {
        throw MessagePackException(error.Message(), std::current_exception());
    }
}

Value FieldMember::get(Instance target) const {
    return Reflect([&] { return placeIn(target).Get(); });
}

void FieldMember::set(Instance target, const Value &value) const {
    Reflect([&] { placeIn(target).Set(value); });
}

// The field may be inherited, so the object is first cast to the class that declares it.
Place FieldMember::placeIn(Instance target) const { return {field.In(Slot(target).Cast(*field.declarer)), field.type}; }

Value PropertyMember::get(Instance target) const {
    return Reflect([&] { return property.get(Slot(target).Cast(*property.declarer)); });
}

void PropertyMember::set(Instance target, const Value &value) const {
    Reflect([&] {
        if (!property.set)
            throw InvalidOperationError(property.name + " can only be read");
        property.set(Slot(target).Cast(*property.declarer), value);
    });
}

void IgnoredMember::refuse(const char *action) const {
    throw MessagePackException(Format("Cannot {0} of ignored member: {1}", action, name));
}

void MemberList::put(size_t index, std::string name, MemberOption option) {
    if (list.size() <= index)
        list.resize(index + 1);
    // On an empty list, index 2 makes three entries, of which 0 and 1 have no name and are
    // ignored. A filled index is overwritten.
    list[index] = {std::move(name), option};
}

}
