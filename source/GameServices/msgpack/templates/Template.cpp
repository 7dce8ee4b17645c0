/*
 * Unwraps holders such as std::optional and smart pointers before a template sees the value, and
 * supplies checks that templates share. The untyped operations choose between a slot and its
 * content, then call writeSlot, readSlot or convertSlot, which the derived templates implement.
 */
#include "GameServices/msgpack/templates/Template.h"

#include "CommonSdk/Data/Locator.h"

namespace gs::msgpack {

void Template<>::writeUntyped(Packer &packer, const Slot &value, bool required) const {
    writeSlot(packer, takesHolder(value.type) ? value : value.Content(), required);
}

void Template<>::readUntyped(Unpacker &unpacker, const Slot &to, bool required) const {
    // A type without content is no holder and goes straight to readSlot. In a holder, nil clears
    // it if the value isn't required. A required nil stays unread, so that readSlot meets it after
    // MakeContent has tried to create a target.
    if (takesHolder(to.type) || !to.type.Content())
        readSlot(unpacker, to, required);
    else if (!required && unpacker.trySkipNil())
        to.Clear();
    else
        readSlot(unpacker, to.MakeContent(), required);
}

void Template<>::fromObjectUntyped(const Value &source, const Slot &to, bool required) const {
    if (takesHolder(to.type) || !to.type.Content())
        convertSlot(source, to, required);
    else if (!required && source.IsNull())
        to.Clear();
    else
        convertSlot(source, to.MakeContent(), required);
}

std::shared_ptr<void> Template<>::makeObject(const DataType &type, const Type &own) {
    // Only the exact class is created. A derived type gets null, since Create() would make an
    // object of the base class.
    return type == own && own.CanCreate() ? own.Create() : nullptr;
}

void Template<>::writeMissing(Packer &packer, bool required, const char *failure) {
    if (required)
        throw MessagePackException(failure);
    packer.writeNil();
}

List Template<>::listOf(const Value &source) {
    if (!source.IsList())
        throw MessagePackException("Expected List<object>, got " + std::string(Kelvane::CommonSdk::TypeNameOf(source)));
    return source.AsList();
}

Dictionary Template<>::dictionaryOf(const Value &source) {
    if (!source.IsDictionary())
        throw MessagePackException("Expected Dictionary<string, object>, got " +
                                   std::string(Kelvane::CommonSdk::TypeNameOf(source)));
    return source.AsDictionary();
}

}
