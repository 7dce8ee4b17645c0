/*
 * Moves the values of fields whose type is known only at run time, from enums and nested records
 * to lists, maps and optionals. A field object holds no data itself: it gets the address of the
 * value as a place and reaches the typed storage there mostly through its table of operations. Get
 * and Set exchange a plain Value, Read and Write convert from and to a tree of Values with a
 * context, and Copy goes from place to place. Lists, maps and optionals pass each inner place on
 * to the field of their content, so nested kinds work by recursion. Set throws on a value that
 * doesn't fit, while Read reports to its context and returns false.
 */
#include "Foundation/FieldKinds.h"

#include "Foundation/Describe.h"
#include "Foundation/Json.h"
#include "Foundation/Numbers.h"
#include "Foundation/Object.h"

#include <algorithm>

namespace Foundation::Detail {

Value EnumField::Get(const void *place) const {
    const int32_t number = operations.get(place);
    // Without a registered EnumType the caller gets the bare number, not a boxed enum.
    return EnumType::Find(Info()) ? operations.box(number) : Value(number);
}

void EnumField::Set(void *place, const Value &value) const {
    if (value.IsText()) {
        const EnumType &type = EnumType::Of(Info());
        const std::optional<int32_t> number = type.NumberOf(value.AsText());
        if (!number)
            throw FormatError(type.FullName() + " has no member " + Json::Stringify(value));
        // An integer is stored without a look at the members, so a number that Write had to write
        // without a name can be set again. What is neither text nor integer goes through
        // ConvertToEnum, which gets the enum's own type to check against.
        operations.set(place, *number);
    } else
        operations.set(place, value.IsInteger() ? Convert<int32_t>(value) : ConvertToEnum(value, Info()));
}

Value EnumField::Write(const void *place, WriteContext &context) const {
    // If no member of the enum has this number, the number itself is written.
    const int32_t number = operations.get(place);
    const EnumType *type = context.NamesEnums() ? EnumType::Find(Info()) : nullptr;
    // NameOf is called only after the number was found among the items.
    const bool isNamed =
        type && std::ranges::find(type->Items(), number, &EnumType::Item::number) != type->Items().end();
    return isNamed ? Value(type->NameOf(number)) : Value(number);
}

void EnumField::Copy(void *to, const void *from, CopyContext &) const { operations.set(to, operations.get(from)); }

// The record lies inside its owner, so its fields are read in place and nothing is created. Null
// is refused here, unlike in OwnerField, and leaves the record as it was.
bool RecordField::Read(void *place, const Value &value, ReadContext &context) const {
    if (!value.IsDictionary()) {
        context.Report("Expected an object with the fields of " + type().FullName());
        return false;
    }
    ReadFields({place, type()}, value.AsDictionary(), context);
    return true;
}

Value RecordField::Write(const void *place, WriteContext &context) const {
    return WriteFields({const_cast<void *>(place), type()}, context);
}

void RecordField::Copy(void *to, const void *from, CopyContext &context) const {
    CopyFields({to, type()}, {const_cast<void *>(from), type()}, context);
}

bool OwnerField::Read(void *place, const Value &value, ReadContext &context) const {
    if (value.IsNull()) {
        operations.make(place, nullptr);
        return true;
    }
    if (!value.IsDictionary()) {
        context.Report("Expected an object that is a " + declared().FullName());
        return false;
    }
    const Dictionary fields = value.AsDictionary();
    // The data may ask for another class than the declared one. This is settled before anything is
    // made, so if no class results, the place keeps its old object.
    const Type *type = ReadClass(fields, declared(), context);
    if (!type)
        return false;
    // The new object must exist before its fields are read, and its address has to be fetched
    // again, since make has replaced what was there.
    operations.make(place, type);
    ReadFields(operations.get(place), fields, context);
    return true;
}

Value OwnerField::Write(const void *place, WriteContext &context) const {
    const Instance object = operations.get(place);
    if (!object)
        return {};
    // The class is written only if it differs from the declared one. A field declared as Shape
    // that holds a Circle needs it, one that holds a plain Shape doesn't.
    return &object.Class() == &declared() ? WriteFields(object, context) : WriteWithClass(object, context);
}

// An owner with a share operation lets both places hold the same object. With take, the context
// supplies the copy. Otherwise a new object is made and filled here, by the original's own class
// and not the declared one, so that a derived object keeps its class and fields.
void OwnerField::Copy(void *to, const void *from, CopyContext &context) const {
    const Instance original = operations.get(from);
    if (!original) {
        operations.make(to, nullptr);
    } else if (operations.share) {
        operations.share(to, from);
    } else if (operations.take) {
        operations.take(to, context.CopyShared(original), original.Class());
    } else {
        operations.make(to, &original.Class());
        CopyFields(operations.get(to), original, context);
    }
}

// Views the reference as an AnyRef, whatever type it was declared with. An empty reference gives
// null, as dynamic_cast does for a null pointer.
static Object *ReferredAt(const void *place) {
    return dynamic_cast<Object *>(const_cast<Target *>(As<AnyRef>(place).GetTarget()));
}

// Stores the object, or clears the reference if it is null. Returns false if the object's class
// can't be cast to the type the field points to; the place is then unchanged, so a caller that
// wants it empty must clear it.
bool ReferenceField::Refer(void *place, Object *object) const {
    if (!object) {
        As<AnyRef>(place) = {};
        return true;
    }
    const Instance instance = Instance::Of(*object);
    // A base class may lie at another address than the object itself, so the reference gets both
    // the cast address and the object.
    void *const cast = instance.Class().CastToPointee(instance.Address(), pointer);
    if (cast)
        As<AnyRef>(place) = AnyRef(cast, *object);
    return cast != nullptr;
}

Value ReferenceField::Get(const void *place) const { return ToValue(ReferredAt(place)); }

void ReferenceField::Set(void *place, const Value &value) const {
    if (!Refer(place, Convert<Ref<Object>>(value).Get()))
        ThrowNotA(Info(), value);
}

bool ReferenceField::Read(void *place, const Value &value, ReadContext &context) const {
    if (value.IsNull())
        return Refer(place, nullptr);
    const Type *declared = Type::FindPointee(pointer);
    Object *object = context.FindReference(value, declared ? *declared : Type::Of<Object>());
    if (object && Refer(place, object))
        return true;
    // Reported only if an object was found but has the wrong type. In both failures the reference
    // is cleared below, so that no old target remains.
    if (object)
        context.Report(Json::Stringify(value) + " is a " + Type::OfObject(*object).FullName() +
                       ", which this field cannot refer to");
    Refer(place, nullptr);
    return false;
}

Value ReferenceField::Write(const void *place, WriteContext &context) const {
    const Object *object = ReferredAt(place);
    return object ? context.ReferenceTo(*object) : Value();
}

void ReferenceField::Copy(void *to, const void *from, CopyContext &context) const {
    Refer(to, context.CopyOf(ReferredAt(from)));
}

Instance ReferenceField::ObjectIn(void *place) const {
    Object *object = ReferredAt(place);
    return object ? Instance::Of(*object) : Instance();
}

// A container of fixed length keeps its count whatever is asked. So the count is read back: with
// room for 3 elements and 4 items, it is still 3 and the error names both numbers.
void ListField::Resize(void *place, size_t count) const {
    operations.resize(place, count);
    if (const size_t fixed = operations.count(place); fixed != count)
        throw ArgumentError("Expected " + ToText(fixed) + " elements, found " + ToText(count));
}

Value ListField::Get(const void *place) const {
    List items;
    for (size_t i = 0, count = operations.count(place); i < count; ++i)
        items.Add(element().Get(At(place, i)));
    return items;
}

void ListField::Set(void *place, const Value &value) const {
    const List items = value.IsNull() ? List() : value.AsList();
    Resize(place, items.Count());
    for (size_t i = 0; i < items.Count(); ++i)
        element().Set(operations.at(place, i), items[i]);
}

bool ListField::Read(void *place, const Value &value, ReadContext &context) const {
    try {
        const List items = value.IsNull() ? List() : value.AsList();
        // Emptied first, so that an element that can't be read has its default, not what stood there before.
        operations.resize(place, 0);
        // Emptying above calls the operation directly, because this check would throw for a
        // container that can't shrink to 0.
        Resize(place, items.Count());
        for (size_t i = 0; i < items.Count(); ++i) {
            const ReadContext::Step step(context, i);
            // The result is ignored on purpose: one bad element doesn't stop the others, and the
            // list still counts as read. The step tells the context which element a report belongs
            // to.
            element().Read(operations.at(place, i), items[i], context);
        }
        return true;
    } catch (const Error &error) {
        // Catches the errors of the conversion to a list and of Resize, so that they become
        // reports like those of the other kinds.
        context.Report(error.Message());
        return false;
    }
}

Value ListField::Write(const void *place, WriteContext &context) const {
    List items;
    for (size_t i = 0, count = operations.count(place); i < count; ++i)
        items.Add(element().Write(At(place, i), context));
    return items;
}

void ListField::Copy(void *to, const void *from, CopyContext &context) const {
    const size_t count = operations.count(from);
    operations.resize(to, count);
    for (size_t i = 0; i < count; ++i)
        element().Copy(operations.at(to, i), At(from, i), context);
}

Place ListField::ElementAt(void *place, size_t index) const {
    return index < operations.count(place) ? Place{operations.at(place, index), &element()} : Place();
}

Value MapField::Get(const void *place) const {
    Dictionary entries;
    operations.walk(place, [&](const void *keyPlace, void *valuePlace) {
        // A Dictionary has text as keys, so each key is converted. Set hands this text back to the
        // key's field, which must accept it.
        entries.Set(Convert<std::string>(key().Get(keyPlace)), value().Get(valuePlace));
    });
    return entries;
}

void MapField::Set(void *place, const Value &newValue) const {
    const Dictionary entries = newValue.IsNull() ? Dictionary() : newValue.AsDictionary();
    // Cleared only after the conversion above, so that a value that fails to convert leaves the
    // old entries in place.
    operations.clear(place);
    for (const auto &[name, entry] : entries)
        value().Set(Find(place, name, true), entry);
}

bool MapField::Read(void *place, const Value &tree, ReadContext &context) const {
    if (!tree.IsDictionary() && !tree.IsNull()) {
        context.Report("Expected an object with one entry for each key");
        return false;
    }
    operations.clear(place);
    if (tree.IsNull())
        return true;
    for (const auto &[name, entry] : tree.AsDictionary()) {
        const ReadContext::Step step(context, name);
        // The key is read straight into the place that find provides. If that yields no place for
        // the value, the entry is skipped and the rest are still read.
        const auto readKey = [&, text = Value(name)](void *keyPlace) { return key().Read(keyPlace, text, context); };
        if (void *valuePlace = operations.find(place, readKey, true))
            value().Read(valuePlace, entry, context);
    }
    return true;
}

Value MapField::Write(const void *place, WriteContext &context) const {
    std::vector<std::pair<std::string, Value>> entries;
    operations.walk(place, [&](const void *keyPlace, void *valuePlace) {
        // The order is that of the text, not of the key's type: the number keys 9 and 10 come out
        // as "10", "9".
        entries.emplace_back(Convert<std::string>(key().Write(keyPlace, context)), value().Write(valuePlace, context));
    });
    // Sorted, so that the same content always gives the same file.
    if (!isSorted)
        std::ranges::sort(entries, {}, [](const auto &entry) -> const std::string & { return entry.first; });
    Dictionary tree;
    for (auto &[name, entry] : entries)
        tree.Set(name, std::move(entry));
    return tree;
}

// The target is emptied before the source is walked, so the two must be different maps. Keys are
// copied with the context as well, so that references in them are treated like those in values.
void MapField::Copy(void *to, const void *from, CopyContext &context) const {
    operations.clear(to);
    operations.walk(from, [&](const void *keyPlace, void *valuePlace) {
        const auto copyKey = [&](void *newKey) {
            key().Copy(newKey, keyPlace, context);
            return true;
        };
        value().Copy(operations.find(to, copyKey, true), valuePlace, context);
    });
}

Place MapField::ElementAt(void *place, size_t index) const {
    void *found = nullptr;
    operations.walk(place, [&](const void *, void *valuePlace) {
        // Counts down to the wanted entry. For index 2 the third call finds 0; the index then
        // wraps around to the largest size_t, so no later entry matches while the walk runs on.
        // Past the end, the place has a null address.
        if (index-- == 0)
            found = valuePlace;
    });
    return {found, &value()};
}

// Passes false, so that a lookup doesn't add an entry.
Place MapField::ElementUnder(void *place, const Value &wanted) const { return {Find(place, wanted, false), &value()}; }

void *MapField::Find(void *place, const Value &wanted, bool adds) const {
    const auto setKey = [&](void *keyPlace) {
        key().Set(keyPlace, wanted);
        return true;
    };
    return operations.find(place, setKey, adds);
}

Value OptionalField::Get(const void *place) const {
    const void *inside = operations.get(place);
    return inside ? content().Get(inside) : Value();
}

void OptionalField::Set(void *place, const Value &value) const {
    operations.reset(place);
    if (!value.IsNull())
        content().Set(operations.make(place), value);
}

bool OptionalField::Read(void *place, const Value &value, ReadContext &context) const {
    operations.reset(place);
    if (value.IsNull() || content().Read(operations.make(place), value, context))
        return true;
    // Content that can't be read leaves the optional empty, not half filled.
    operations.reset(place);
    return false;
}

Value OptionalField::Write(const void *place, WriteContext &context) const {
    const void *inside = operations.get(place);
    return inside ? content().Write(inside, context) : Value();
}

void OptionalField::Copy(void *to, const void *from, CopyContext &context) const {
    operations.reset(to);
    if (const void *inside = operations.get(from))
        content().Copy(operations.make(to), inside, context);
}

Instance OptionalField::ObjectIn(void *place) const {
    void *inside = operations.get(place);
    return inside ? content().ObjectIn(inside) : Instance();
}

}
