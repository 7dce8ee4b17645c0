/*
 * Works on objects whose class is known only at run time: it finds members by name, fills objects
 * from dictionaries, writes them back and copies them field by field. An Instance pairs an address
 * with a Type, and the FieldType of each field does the work on the value itself. Reading reports
 * problems to the ReadContext and goes on, so one bad entry doesn't stop the rest. Copying uses
 * the CopyContext to remember which copy belongs to which original, so that shared records and
 * references can be led to the copies.
 */
#include "Foundation/FieldType.h"

#include "Foundation/Describe.h"
#include "Foundation/Json.h"
#include "Foundation/Suggestions.h"
#include "Foundation/Text.h"

#include <algorithm>

namespace Foundation {

// Casts to the class that declared the field before adding its position, since an inherited part
// may begin at another address than the whole object.
Place Instance::At(const Field &field) const { return {field.In(type->Cast(object, *field.declarer)), field.type}; }

Place Instance::Find(std::string_view field) const {
    const Field *found = type->FindField(field);
    return found ? At(*found) : Place();
}

// A field hides a property of the same name. An unknown member gives an empty Value instead of an
// error, unlike Call, which throws.
Value Instance::Get(std::string_view member) const {
    if (const Place place = Find(member))
        return place.Get();
    const Property *property = type->FindProperty(member);
    return property ? property->get(type->Cast(object, *property->declarer)) : Value();
}

// Returns false for an unknown member and for a property without a setter. A value that doesn't
// fit is a different failure: the exception from setting it passes through to the caller.
bool Instance::Set(std::string_view member, const Value &value) const {
    if (const Place place = Find(member)) {
        place.Set(value);
        return true;
    }
    const Property *property = type->FindProperty(member);
    if (!property || !property->set)
        return false;
    property->set(type->Cast(object, *property->declarer), value);
    return true;
}

Value Instance::Call(std::string_view method, std::span<const Value> arguments) const {
    const Method *found = type->FindMethod(method);
    if (!found)
        throw MissingKeyError(type->FullName() + " has no method " + std::string(method));
    return found->call(type->Cast(object, *found->declarer), arguments);
}

// Turns the exception of a failed Set into a report, so that the caller can go on with the next
// field. Exceptions that aren't an Error still pass through.
bool FieldType::Read(void *place, const Value &value, ReadContext &context) const {
    try {
        Set(place, value);
        return true;
    } catch (const Error &error) {
        context.Report(error.Message());
        return false;
    }
}

Value FieldType::Write(const void *place, WriteContext &) const { return Get(place); }

Place FieldType::ElementAt(void *, size_t) const { return {}; }

Place FieldType::ElementUnder(void *, const Value &) const { return {}; }

// Puts a dot between names and brackets around other steps. A name that contains a dot is quoted,
// so it can't be taken for two steps. For example, the steps items, 2, a.b and size become
// items[2]["a.b"].size.
std::string ReadContext::PathText() const {
    std::string text;
    for (const Value &step : path) {
        if (!step.IsText())
            text.append("[").append(Convert<std::string>(step)).append("]");
        else if (Contains(step.AsText(), "."))
            text.append("[\"").append(step.AsText()).append("\"]");
        else
            text.append(text.empty() ? "" : ".").append(step.AsText());
    }
    return text;
}

// A null field means that the name is unknown. The name is then taken from the end of the path, so
// the caller must have added its step before the call.
void ReadContext::ReadField(Instance object, const Field *field, const Value &value) {
    if (field) {
        field->type->Read(object.At(*field).address, value, *this);
        return;
    }
    std::vector<std::string_view> names;
    object.Class().ForEachField([&](const Field &known) { names.push_back(known.name); });
    Report(object.Class().FullName() + " has no such field" + SuggestionFrom(names, path.back().AsText()));
}

// Returns the place that holds the original, or the free place where it belongs. The table's size
// is a power of two, so `last` works as a bit mask: with 32 places it's 31, and a search that
// passes place 31 goes on at (31 + 1) & 31 = 0. The table must not be empty, and the loop ends
// only because Add keeps at least half of it free.
size_t CopyContext::PlaceOf(const Object *original) const {
    const size_t last = copies.size() - 1;
    size_t place = (uintptr_t(original) * 0x9e3779b97f4a7c15 >> 32) & last;
    while (copies[place].original && copies[place].original != original)
        place = (place + 1) & last;
    return place;
}

// Grows before more than half of the table is in use. The first call makes 32 places; the 16th
// still fits, as 16 * 2 isn't more than 32, and the 17th doubles them to 64. Starting at 32 and
// doubling keeps the size a power of two.
void CopyContext::Add(const Object &original, Object &copy) {
    if (++copyCount * 2 > copies.size()) {
        const std::vector<Copied> before =
            std::exchange(copies, std::vector<Copied>(std::max<size_t>(32, copies.size() * 2)));
        for (const Copied &known : before) {
            // The place of an entry depends on the table's size, so each one is searched for anew
            // instead of being moved as it stands.
            if (known.original)
                copies[PlaceOf(known.original)] = known;
        }
    }
    copies[PlaceOf(&original)] = {&original, &copy};
}

// Returns the original if it wasn't copied, so a reference to an object outside the copied group
// still leads to that object. Null comes back as null.
Object *CopyContext::CopyOf(Object *original) const {
    Object *copy = copies.empty() ? nullptr : copies[PlaceOf(original)].copy;
    return copy ? copy : original;
}

std::shared_ptr<void> CopyContext::CopyShared(Instance original) {
    // Looked up by address, so pointers that shared one record also share one copy of it.
    std::shared_ptr<void> &copy = records[original.Address()];
    if (copy)
        return copy;
    // The copy is registered before its fields are copied, since these may lead back to it.
    const std::shared_ptr<void> created = copy = original.Class().Create();
    CopyFields({created.get(), original.Class()}, original, *this);
    // Copying the fields can add further entries to `records`, so this returns the local pointer
    // and not the reference into it.
    return created;
}

static bool IsNameOf(const Type &type, const Value &name) {
    return name.IsText() && (name.AsText() == type.FullName() || name.AsText() == type.Name());
}

// Fields that the dictionary doesn't mention keep their values. The object must already have its
// final class, which ReadClass finds out beforehand.
void ReadFields(Instance object, const Dictionary &fields, ReadContext &context) {
    for (const auto &[name, value] : fields) {
        // Skips the entry that names the object's class.
        if (name == "class" || (name == "type" && IsNameOf(object.Class(), value)))
            continue;
        const ReadContext::Step step(context, name);
        const Field *field = object.Class().FindField(name);
        // A field that is listed as state counts as unknown here, so an entry for it is reported,
        // just as AddFields never writes one.
        context.ReadField(object, field && !field->isState ? field : nullptr, value);
    }
}

static void AddFields(const Dictionary &fields, Instance object, WriteContext &context) {
    object.Class().ForEachField([&](const Field &field) {
        if (field.isState)
            return;
        // The value is written first because Includes needs it to decide whether the field is
        // worth keeping.
        const Value value = field.type->Write(object.At(field).address, context);
        if (context.Includes(field, value))
            fields.Set(field.name, value);
    });
}

Dictionary WriteFields(Instance object, WriteContext &context) {
    Dictionary fields;
    AddFields(fields, object, context);
    return fields;
}

Dictionary WriteWithClass(Instance object, WriteContext &context) {
    // A class with a field called "type" needs that key for itself, so its name goes under
    // "class". ReadClass prefers "class" for the same reason and then leaves "type" to the field.
    const bool hasOwnType = object.Class().FindField("type") != nullptr;
    Dictionary fields{{hasOwnType ? "class" : "type", object.Class().FullName()}};
    AddFields(fields, object, context);
    return fields;
}

// Suggests only classes that could really stand here. They're compared by full name if the wrong
// name has a dot, and by short name otherwise, so that like is compared with like.
static std::string ClassMeant(std::string_view wrong, const Type &declared) {
    std::vector<std::string_view> names;
    for (const Type *const type : Type::AllDerivedFrom(declared))
        if (type->CanCreate())
            names.push_back(Contains(wrong, ".") ? std::string_view(type->FullName()) : type->Name());
    return SuggestionFrom(names, wrong);
}

const Type *FindClass(std::string_view name, const Type &declared, ReadContext &context) {
    // The classes that were found are remembered, since files name a few of them thousands of times.
    thread_local std::unordered_map<const Type *, std::map<std::string, const Type *, std::less<>>> known;
    // One list for each declared class, since the same short name can mean different classes in
    // different fields. Only successes are stored, so a wrong name is reported each time it
    // occurs.
    auto &found = known[&declared];
    if (const auto same = found.find(name); same != found.end())
        return same->second;
    const Type *const exact = Type::Find(name);
    const std::vector<const Type *> named = exact ? std::vector{exact} : Detail::TypesNamed(name);
    // Classes that don't fit are dropped before counting. If two classes are called Door but only
    // one derives from the declared class, the short name is still clear.
    std::vector<const Type *> fitting;
    std::ranges::copy_if(named, std::back_inserter(fitting),
                         [&](const Type *type) { return type->DerivesFrom(declared) && type->CanCreate(); });
    if (fitting.size() == 1)
        return found[std::string(name)] = fitting.front();
    if (fitting.size() > 1)
        context.Report("Write the full name, such as " + fitting.front()->FullName() +
                       ": several classes have this one");
    else if (named.empty())
        context.Report("There is no class \"" + std::string(name) + "\"" + ClassMeant(name, declared));
    else if (!named.front()->DerivesFrom(declared))
        context.Report(named.front()->FullName() + " is not a " + declared.FullName());
    else
        context.Report(named.front()->FullName() + " cannot be created");
    return nullptr;
}

// Null means that the problem has already been reported, so callers needn't add a message. Without
// an entry for the class, the declared one is used if it can be created.
const Type *ReadClass(const Dictionary &fields, const Type &declared, ReadContext &context) {
    const char *const key = fields.Has("class") ? "class" : "type";
    if (const Value *name = fields.Find(key)) {
        const ReadContext::Step step(context, key);
        if (name->IsText())
            return FindClass(name->AsText(), declared, context);
        context.Report("There is no class " + Json::Stringify(*name));
        return nullptr;
    }
    if (declared.CanCreate())
        return &declared;
    context.Report(declared.FullName() + " is abstract: \"type\" must name a class");
    return nullptr;
}

namespace {

struct CopiedField {
    const FieldType *type;
    // The distance in bytes from the beginning of the object.
    ptrdiff_t offset;
};

}

// The fields of the object's class that are copied: all but those that its Describe lists with State.
static const std::vector<CopiedField> &CopiedFields(Instance object) {
    // The offsets are the same for all objects of one class, so they're worked out from the first
    // object and then reused. Each thread has its own table, which therefore needs no lock.
    thread_local std::unordered_map<const Type *, std::vector<CopiedField>> known;
    const auto [entry, isNew] = known.try_emplace(&object.Class());
    if (isNew) {
        object.Class().ForEachField([&, &fields = entry->second](const Field &field) {
            const auto *address = static_cast<const char *>(object.At(field).address);
            if (!field.isState)
                fields.push_back({field.type, address - static_cast<const char *>(object.Address())});
        });
    }
    // Copying a field can lead back here for another class while CopyFields still walks this list.
    // An unordered_map keeps its elements in place when it grows, so the reference stays valid.
    return entry->second;
}

// Both objects must have exactly the same class, because the offsets are taken from `to` and
// applied to `from` as well. State fields of the target are left as they are.
void CopyFields(Instance to, Instance from, CopyContext &context) {
    char *const target = static_cast<char *>(to.Address());
    const char *const source = static_cast<const char *>(from.Address());
    for (const CopiedField &field : CopiedFields(to))
        field.type->Copy(target + field.offset, source + field.offset, context);
}

}
