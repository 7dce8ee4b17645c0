/*
 * Keeps run-time descriptions of the program's classes and enumerations, and uses them for casts,
 * member lookup and creation by name. Static registration objects push themselves onto two lists,
 * and the single registry takes over the new entries when it is next asked. A class first gets
 * only a bare Type; its bases and members are gathered when Described is first called, by a
 * TypeBuilder that runs the class's description and merges it with the bases in the compiler's
 * type_info. Looking up a class by full name or type_info needs no lock, while additions take the
 * registry's mutex. Types and finished descriptions are never freed, so pointers to them can be
 * cached.
 */
#include "Foundation/Types.h"

#include "Foundation/Describe.h"
#include "Foundation/Numbers.h"
#include "Foundation/Text.h"

#include <algorithm>
#include <array>
#include <cxxabi.h>
#include <deque>
#include <mutex>
#include <tuple>
#include <typeindex>
#include <unordered_map>

namespace Foundation {

// A TypeBuilder fills this in. Once Describe has published it, it is read without a lock, so it
// must not change any more.
struct Type::Details {
    // The position of one of the bases in an object of this type.
    struct Part {
        const Type *type;
        ptrdiff_t offset;
    };

    // Only the direct bases, without the private and virtual ones that ForEachBase leaves out.
    std::vector<const Type *> bases;
    // The type itself, then its bases in declaration order, each followed by its own bases.
    std::vector<Part> parts;
    // The base that the description names or, failing that, the first direct base that isn't an
    // interface. Null if there is neither.
    const Type *base = nullptr;
    // The direct interfaces first, then those inherited through the bases, each once.
    std::vector<const Type *> interfaces;
    bool isAbstract = false;

    std::vector<Constructor> constructors;
    Detail::PlainConstructor plainConstructor;
    std::vector<Field> fields;
    std::vector<Property> properties;
    std::vector<Method> methods;
    std::vector<Constant> constants;
    Marks marks;
};

namespace {

// The lists of what DESCRIBED_TYPE and DESCRIBED_ENUM register, newest first. They fill up before main begins, but
// other static objects may ask for types meanwhile.
constinit std::atomic<const TypeRegistration *> newestType = nullptr;
// Both lists are constant-initialized, so a registration in any source file can push itself onto
// them, whatever order the static constructors run in.
constinit std::atomic<const EnumRegistration *> newestEnum = nullptr;

// The name of the directory below source/ or tests/ that holds the file.
std::string_view ModuleOf(std::string_view file) {
    for (const std::string_view root : {"source/", "tests/"}) {
        // The last match counts, since directories further up may have the same name:
        // "lib/source/Foundation/Types.cpp" is cut after "source/" and gives "Foundation".
        if (const size_t at = file.rfind(root); at != std::string_view::npos) {
            file.remove_prefix(at + root.size());
            return file.substr(0, file.find('/'));
        }
    }
    return {};
}

// "Game::(anonymous namespace)::Board" becomes "Game.Board". The anonymous namespace has to go
// first, because its pattern contains the "::" that the outer call turns into dots.
std::string ReadableName(const std::type_info &info) {
    return Replace(Replace(Detail::Demangle(info.name()), "(anonymous namespace)::", ""), "::", ".");
}

// Calls the action with each public base and its offset in the object. Virtual bases are left out, since they have no
// fixed offset.
template <typename Action>
void ForEachBase(const std::type_info &info, Action action) {
    // In the Itanium C++ ABI, this kind of type_info stands for exactly one base, public, not
    // virtual and at offset 0. Other sets of bases use the kind below. A class without bases is
    // neither, so the action isn't called.
    if (const auto *single = dynamic_cast<const abi::__si_class_type_info *>(&info)) {
        action(*single->__base_type, 0);
    } else if (const auto *several = dynamic_cast<const abi::__vmi_class_type_info *>(&info)) {
        for (unsigned i = 0; i < several->__base_count; ++i) {
            const abi::__base_class_type_info &base = several->__base_info[i];
            // For a virtual base, __offset() is a position in the virtual table and not in the
            // object, so it would be useless to the action.
            if (base.__is_public_p() && !base.__is_virtual_p())
                action(*base.__base_type, base.__offset());
        }
    }
}

// Finds entries by hash, from any thread without a lock. Entries are only ever added, under a lock of the owner. A
// table that was outgrown stays, since other threads may still be reading it.
template <typename Entry>
class LookupTable {
public:
    // The size must stay a power of two, since the hash is masked with size - 1. `tables` is
    // declared before `current` so that it exists when this runs.
    LookupTable() : current(&tables.emplace_back(64)) {}

    // Returns null if nothing matches. Probing goes from slot to slot and wraps around at the end;
    // it stops at the first empty slot, which exists because Add keeps at least half of the table
    // free.
    template <typename Matches>
    Entry *Find(size_t hash, Matches matches) const {
        const Slots &slots = *current.load(std::memory_order_acquire);
        for (size_t i = hash & (slots.size() - 1);; i = (i + 1) & (slots.size() - 1)) {
            // Reading the entry first, with acquire, guarantees that the hash stored before it is
            // visible too. The hash is compared before `matches` is called, which spares most of
            // the long name comparisons.
            Entry *entry = slots[i].entry.load(std::memory_order_acquire);
            if (!entry || (slots[i].hash == hash && matches(*entry)))
                return entry;
        }
    }
    // The caller must hold the owner's lock and must have checked for duplicates, since none are
    // looked for here. With 64 slots, the 33rd entry makes 66 > 64, so the table doubles to 128
    // slots first.
    void Add(size_t hash, Entry &entry) {
        if (++count * 2 > tables.back().size()) {
            Slots &larger = tables.emplace_back(tables.back().size() * 2);
            for (const Slot &slot : tables[tables.size() - 2])
                if (Entry *old = slot.entry.load(std::memory_order_relaxed))
                    Place(larger, slot.hash, *old);
            // Published only when all old entries are in it, so a reader finds them in either
            // table. A reader still on the old table misses the new entry, which is why Of looks
            // again under the lock.
            current.store(&larger, std::memory_order_release);
        }
        Place(tables.back(), hash, entry);
    }

private:
    struct Slot {
        size_t hash = 0;
        std::atomic<Entry *> entry = nullptr;
    };
    using Slots = std::vector<Slot>;

    // Relaxed reads are enough, as the owner's lock admits one writer at a time. The loop needs a
    // free slot to end, so Add has to grow the table before calling this.
    static void Place(Slots &slots, size_t hash, Entry &entry) {
        size_t i = hash & (slots.size() - 1);
        while (slots[i].entry.load(std::memory_order_relaxed))
            i = (i + 1) & (slots.size() - 1);
        // The hash must be stored before the entry: a reader takes a slot with an entry as
        // complete.
        slots[i].hash = hash;
        slots[i].entry.store(&entry, std::memory_order_release);
    }

    // A deque, because adding a table must not move the earlier ones, which `current` and readers
    // in other threads point to.
    std::deque<Slots> tables;
    std::atomic<const Slots *> current;
    size_t count = 0;
};

// True for "IClock", but not for "Item", whose second letter is small, nor for "I" alone.
bool IsNamedLikeInterface(std::string_view name) {
    return name.size() > 1 && name[0] == 'I' && name[1] >= 'A' && name[1] <= 'Z';
}

size_t HashOf(std::string_view name) { return std::hash<std::string_view>()(name); }

}

// Holds every Type and EnumType. It is never destroyed: static objects may use types until the very end.
class TypeRegistry {
public:
    // Compares the head of the list at every call, so classes registered after the first call are
    // found as well. Don't call this while holding the mutex: AddNewTypes locks it, and it isn't
    // recursive.
    static TypeRegistry &Get() {
        static TypeRegistry &registry = *new TypeRegistry;
        if (newestType.load(std::memory_order_acquire) != registry.knownTypes.load(std::memory_order_acquire))
            registry.AddNewTypes();
        return registry;
    }

    const Type *Find(std::string_view fullName) const {
        return typesByName.Find(HashOf(fullName), [&](const Type &type) { return type.fullName == fullName; });
    }

    // Returns the type, adding it if it is new. The second search is needed because another thread
    // may have added it before the lock was taken. A type added here isn't entered in typesByName,
    // so only registered classes can be found by name.
    Type &Of(const std::type_info &info, TypeShape shape) {
        if (Type *known = Find(info))
            return Sharpen(*known, shape);
        std::lock_guard lock(mutex);
        if (Type *known = Find(info))
            return Sharpen(*known, shape);
        return AddType(info, shape, ReadableName(info));
    }

    // Each thread remembers the types that it has found lately, since the names are long to compare, and every copied
    // object needs its type.
    Type *Find(const std::type_info &info) const {
        // Each type_info address has one place, and a later type with the same place overwrites
        // it. The pointers can't go stale, as types are never removed.
        static constinit thread_local std::array<std::pair<const std::type_info *, Type *>, 1024> recent{};
        auto &[known, found] = recent[reinterpret_cast<uintptr_t>(&info) / alignof(std::type_info) % recent.size()];
        if (known == &info)
            return found;
        // The hash is of the name and not of the address, so it fits the comparison by == even if
        // one class has several type_info objects.
        Type *type = typesByInfo.Find(HashOf(info.name()), [&](const Type &other) { return *other.info == info; });
        // A miss isn't remembered, since the type may be added later.
        if (type)
            std::tie(known, found) = std::tuple(&info, type);
        return type;
    }

    // The first check avoids the lock in the usual case; Attach repeats it under the lock, as
    // another thread may have been faster.
    const Type &Provide(const TypeSource &source) {
        Type &type = Of(source.info, source.shape);
        if (!type.IsDescribed()) {
            std::lock_guard lock(mutex);
            Attach(type, source);
        }
        return type;
    }

    // Descriptions run without the lock, since they may wait for static objects that another thread is making, and that
    // thread may need the lock. If two threads describe the same class, the first description is kept.
    const Type::Details &Describe(const Type &type) {
        // Building a description also describes the bases, which comes back to this method. That
        // is one more reason not to hold the mutex while Finish runs.
        while (true) {
            const TypeSource *source = type.source.load(std::memory_order_acquire);
            std::unique_ptr<const Type::Details> details = TypeBuilder(type, source).Finish();

            std::lock_guard lock(mutex);
            if (const Type::Details *known = type.details.load(std::memory_order_relaxed))
                return *known;
            // A source was attached while the details were built, so they are out of date. They
            // are thrown away and built again from the new source.
            if (type.source.load(std::memory_order_relaxed) != source)
                continue;
            // The pointer stays valid after the move below, which passes on the ownership but
            // leaves the object where it is.
            type.details.store(details.get(), std::memory_order_release);
            return *allDetails.emplace_back(std::move(details));
        }
    }

    // Sorted by full name, but only when asked for after new types came in. The result is a copy,
    // so the caller can go through it without the lock.
    std::vector<const Type *> NamedTypes() {
        std::lock_guard lock(mutex);
        if (!areNamesSorted)
            std::ranges::sort(namedTypes, {}, &Type::FullName);
        areNamesSorted = true;
        return namedTypes;
    }

    // Classes in different namespaces can share a name, so there may be several. The result is
    // empty if there is none.
    std::vector<const Type *> TypesNamed(std::string_view name) {
        std::lock_guard lock(mutex);
        const auto found = typesByOwnName.find(name);
        return found == typesByOwnName.end() ? std::vector<const Type *>() : found->second;
    }

    const EnumType *FindEnum(std::string_view fullName) {
        std::lock_guard lock(mutex);
        AddNewEnums();
        const auto found = enumsByName.find(fullName);
        return found == enumsByName.end() ? nullptr : found->second;
    }
    const EnumType *FindEnum(const std::type_info &info) {
        std::lock_guard lock(mutex);
        AddNewEnums();
        const auto found = enumsByInfo.find(info);
        return found == enumsByInfo.end() ? nullptr : found->second;
    }

private:
    // A type that was first met as a bare type_info, such as a base, has an unknown shape until
    // code that knows it asks. A known shape isn't replaced here.
    static Type &Sharpen(Type &type, TypeShape shape) {
        if (type.shape.load(std::memory_order_relaxed) == TypeShape::Unknown)
            type.shape.store(shape, std::memory_order_relaxed);
        return type;
    }

    // The caller holds the mutex. `info` and `shape` must be set before the type enters
    // typesByInfo, because other threads can find it there without a lock. Each Type is allocated
    // on its own, so its address stays the same when the vector grows.
    Type &AddType(const std::type_info &info, TypeShape shape, std::string fullName) {
        Type &type = *types.emplace_back(new Type);
        type.info = &info;
        type.shape = shape;
        type.fullName = std::move(fullName);
        typesByInfo.Add(HashOf(info.name()), type);
        return type;
    }

    // The caller holds the mutex. Details may already have been built without a source, holding
    // little more than the bases. Resetting them makes the next Described build them in full,
    // while the old ones stay in allDetails for those who still refer to them. The source is
    // stored first, so that whoever sees the reset also sees the source.
    static void Attach(Type &type, const TypeSource &source) {
        if (type.IsDescribed())
            return;
        type.source.store(&source, std::memory_order_release);
        type.details.store(nullptr, std::memory_order_release);
    }

    // Walks from the newest registration back to the last one handled. If another thread did the
    // work while this one waited for the lock, the loop ends at once.
    void AddNewTypes() {
        std::lock_guard lock(mutex);
        const TypeRegistration *newest = newestType.load(std::memory_order_acquire);
        for (const TypeRegistration *next = newest; next != knownTypes.load(std::memory_order_relaxed);
             next = next->next)
            AddNamed(*next);
        // Stored last: Get takes an equal head as proof that every registered class is in the
        // tables, and then skips the lock.
        knownTypes.store(newest, std::memory_order_release);
    }

    // The class may have a Type already, for instance as a base of another one. That Type is kept,
    // since others may point to it, and takes on the registered name in place of the one from
    // type_info.
    void AddNamed(const TypeRegistration &registration) {
        const TypeSource &source = registration.source;
        Type *type = Find(source.info);
        if (!type)
            type = &AddType(source.info, source.shape, {});
        type->fullName = registration.fullName;
        type->module = registration.module;
        Attach(*type, source);
        if (typesByName.Find(HashOf(type->fullName),
                             [&](const Type &known) { return known.fullName == type->fullName; }))
            throw InvalidOperationError("Two classes are described as " + type->fullName);
        typesByName.Add(HashOf(type->fullName), *type);
        // The key is a view into the type's own fullName, so the name must not change from here
        // on.
        typesByOwnName[type->Name()].push_back(type);
        namedTypes.push_back(type);
        areNamesSorted = false;
    }

    // The caller holds the mutex. The enumerations are in a deque so that the pointers in both
    // maps survive growth. If a name or type_info comes twice, emplace keeps the entry already
    // there.
    void AddNewEnums() {
        const EnumRegistration *newest = newestEnum.load(std::memory_order_acquire);
        for (const EnumRegistration *next = newest; next != knownEnums; next = next->next) {
            EnumType &type = enums.emplace_back();
            type.fullName = next->fullName;
            type.info = &next->info;
            for (const EnumMember &member : next->members)
                type.items.push_back({std::string(member.name), member.number});
            enumsByName.emplace(type.fullName, &type);
            enumsByInfo.emplace(next->info, &type);
        }
        knownEnums = newest;
    }

    // Guards every change to the members below, and also the reading of the plain containers. Only
    // the atomics and the two lookup tables are read without it.
    std::mutex mutex;
    // The head of the registration list when AddNewTypes last finished.
    std::atomic<const TypeRegistration *> knownTypes = nullptr;
    std::vector<std::unique_ptr<Type>> types;
    std::vector<std::unique_ptr<const Type::Details>> allDetails;
    LookupTable<Type> typesByName;
    LookupTable<Type> typesByInfo;
    std::unordered_map<std::string_view, std::vector<const Type *>> typesByOwnName;
    std::vector<const Type *> namedTypes;
    bool areNamesSorted = false;

    const EnumRegistration *knownEnums = nullptr;
    std::deque<EnumType> enums;
    std::unordered_map<std::string_view, const EnumType *> enumsByName;
    std::unordered_map<std::type_index, const EnumType *> enumsByInfo;
};

// The list keeps a pointer to this object, so it must live as long as the program. The head is
// read and stored in two steps, so registrations must not run at the same time.
TypeRegistration::TypeRegistration(const TypeSource &source, std::string_view fullName, std::string_view file)
    : source(source), fullName(fullName), module(ModuleOf(file)), next(newestType.load()) {
    newestType.store(this);
}

EnumRegistration::EnumRegistration(const std::type_info &info, std::string_view fullName,
                                   std::span<const EnumMember> members)
    : info(info), fullName(fullName), members(members), next(newestEnum.load()) {
    newestEnum.store(this);
}

std::vector<const Type *> Detail::TypesNamed(std::string_view name) { return TypeRegistry::Get().TypesNamed(name); }
std::vector<const Type *> Detail::NamedTypes() { return TypeRegistry::Get().NamedTypes(); }

// `known` is the caller's own cache, so the registry is needed only until it is filled. Threads
// that get here together store the same pointer.
const Type &Detail::ProvideType(std::atomic<const Type *> &known, const TypeSource &source) {
    if (const Type *type = known.load(std::memory_order_acquire))
        return *type;
    const Type &type = TypeRegistry::Get().Provide(source);
    known.store(&type, std::memory_order_release);
    return type;
}

// A `share` function has precedence. Otherwise, an object with a target gets a pointer that shares
// the ownership of the target but points to the object, and one without is deleted by `destroy`.
std::shared_ptr<void> Detail::Sharing::operator()(Made made) const {
    if (share)
        return share(made.object);
    return made.target ? std::shared_ptr<void>(std::shared_ptr<Target>(made.target), made.object)
                       : std::shared_ptr<void>(made.object, destroy);
}

std::string_view Detail::NameIn(std::string_view signature) {
    // The signature ends like "... [with auto member = &MatchGame::SpawnerMechanic::delay]".
    signature.remove_suffix(1);
    // With the "]" gone, what follows the last colon is the name, here "delay".
    return signature.substr(signature.rfind(':') + 1);
}

void Detail::ThrowMissingArgument(const Type &type) {
    throw MissingReferenceError("There is no object for the constructor's parameter of the type " + type.FullName());
}

// The description calls this builder back to add the members. Without a source, the details get
// only what Finish can read from the compiler's data.
TypeBuilder::TypeBuilder(const Type &type, const TypeSource *source)
    : type(type), details(std::make_unique<Type::Details>()) {
    if (!source)
        return;
    details->plainConstructor = source->constructor;
    source->describe(*this);
}
// Defined here because Type::Details is complete only in this file, and deleting it needs the
// complete type.
TypeBuilder::~TypeBuilder() = default;

// Has precedence over the base that Finish would choose.
void TypeBuilder::SetBase(const Type &base) { details->base = &base; }

// Changes the interface's own Type, not these details. Finish then lists it among the interfaces,
// even if its name doesn't look like one, provided that it is a base of the class in C++.
void TypeBuilder::AddInterface(const Type &interface) { const_cast<Type &>(interface).shape = TypeShape::Interface; }

void TypeBuilder::SetAbstract() { details->isAbstract = true; }

// The order matters: CanCreate and Create look only at the first constructor.
void TypeBuilder::AddConstructor(std::span<const Detail::AnyType> parameters,
                                 std::shared_ptr<void> (*create)(ArgumentSource &)) {
    std::vector<const Type *> types;
    for (const Detail::AnyType parameter : parameters)
        types.push_back(&parameter());
    details->constructors.push_back({std::move(types), create});
}

// If fields of this type hold objects, registers their class. Code that meets such an object needs the class's
// description, and perhaps nothing else in the program names the class.
static void MakeClassKnown(const FieldType &type) {
    using namespace Detail;
    // Containers are unwrapped step by step: a list of maps of owned objects leads from ListField
    // through MapField to OwnerField. Declared and ObjectIn are called for their effect, so their
    // results are dropped.
    if (const auto *owner = dynamic_cast<const OwnerField *>(&type))
        owner->Declared();
    else if (const auto *list = dynamic_cast<const ListField *>(&type))
        MakeClassKnown(list->ElementType());
    else if (const auto *map = dynamic_cast<const MapField *>(&type))
        MakeClassKnown(map->ElementType());
    else if (const auto *optional = dynamic_cast<const OptionalField *>(&type))
        MakeClassKnown(optional->ContentType());
    else if (const auto *record = dynamic_cast<const RecordField *>(&type))
        record->ObjectIn(nullptr);
}

// The returned marks lie in the vector's last element, so the reference is valid only until the
// next field is added. The same goes for properties, methods and constants.
Marks &TypeBuilder::AddField(std::string_view name, const FieldType &fieldType, ptrdiff_t offset, bool isState) {
    MakeClassKnown(fieldType);
    return details->fields.emplace_back(Field{{std::string(name), &type, {}}, &fieldType, offset, isState}).marks;
}

void TypeBuilder::AddFields(std::span<const Detail::FieldBySignature> fields) {
    for (const Detail::FieldBySignature &field : fields) {
        AddField(Detail::NameIn(field.signature), field.type(), field.offset, false);
        details->fields.back().isNamedByMember = true;
    }
}

Marks &TypeBuilder::AddProperty(std::string_view name, const FieldType &propertyType, Value (*get)(void *),
                                void (*set)(void *, const Value &)) {
    MakeClassKnown(propertyType);
    return details->properties.emplace_back(Property{{std::string(name), &type, {}}, &propertyType, get, set}).marks;
}

Marks &TypeBuilder::AddMethod(std::string_view name, std::span<const Detail::AnyFieldType> parameters,
                              Detail::AnyFieldType result, Value (*call)(void *, std::span<const Value>)) {
    std::vector<const FieldType *> types;
    for (const Detail::AnyFieldType parameter : parameters) {
        types.push_back(&parameter());
        MakeClassKnown(*types.back());
    }
    if (result)
        MakeClassKnown(result());
    // Only the number of arguments is checked, so `call` can rely on having them all. The count is
    // copied, as the span may be gone when the method is called.
    const auto checked = [count = parameters.size(), call](void *object, std::span<const Value> arguments) {
        if (arguments.size() != count)
            throw ArgumentError("The method takes " + ToText(count) + " arguments, not " + ToText(arguments.size()));
        return call(object, arguments);
    };
    return details->methods
        .emplace_back(Method{{std::string(name), &type, {}}, std::move(types), result ? &result() : nullptr, checked})
        .marks;
}

Marks &TypeBuilder::AddConstant(std::string_view name, const FieldType &constantType, Value value) {
    return details->constants.emplace_back(Constant{{std::string(name), &type, {}}, &constantType, std::move(value)})
        .marks;
}

Marks &TypeBuilder::ClassMarks() { return details->marks; }

// Completes the description with the bases from type_info. Call it once, since it gives the
// details away.
std::unique_ptr<Type::Details> TypeBuilder::Finish() {
    const auto addInterface = [this](const Type *interface) {
        if (std::ranges::find(details->interfaces, interface) == details->interfaces.end())
            details->interfaces.push_back(interface);
    };

    // If B lies at offset 16 in this type, and B's own base D at 8 in B, the parts get B at 16 + 0
    // and D at 16 + 8 = 24.
    details->parts.push_back({&type, 0});
    ForEachBase(type.Info(), [&](const std::type_info &info, ptrdiff_t offset) {
        // Adds the base to the registry if it is new. CastToPointee depends on this.
        const Type &base = Type::Of(info);
        details->bases.push_back(&base);
        for (const auto &[part, partOffset] : base.Described().parts)
            details->parts.push_back({part, offset + partOffset});
        if (base.IsInterface())
            addInterface(&base);
        else if (!details->base)
            details->base = &base;
    });
    // A second pass, so that direct interfaces come before inherited ones. One level is enough,
    // because each base's list already includes those of its own bases.
    for (const Type *base : details->bases)
        std::ranges::for_each(base->Described().interfaces, addInterface);

    // The plain constructor is used only if the description added none, so it can't displace a
    // described one from the first place.
    if (const Detail::PlainConstructor plain = details->plainConstructor; plain.make && details->constructors.empty())
        details->constructors.push_back({{}, [plain](ArgumentSource &) { return plain.share(plain.make()); }});
    return std::move(details);
}

// Also takes a name with its module: "Foundation.Clock, Foundation" finds Foundation.Clock only if
// that class is in the module Foundation. The whole text is tried first, as a full name can
// contain commas itself, for instance between template arguments.
const Type *Type::Find(std::string_view fullName) {
    const TypeRegistry &registry = TypeRegistry::Get();
    if (const Type *type = registry.Find(fullName))
        return type;
    const size_t comma = fullName.rfind(',');
    if (comma == std::string_view::npos)
        return nullptr;
    const Type *type = registry.Find(Trim(fullName.substr(0, comma)));
    return type && type->module == Trim(fullName.substr(comma + 1)) ? type : nullptr;
}

const Type &Type::Of(const std::type_info &info) { return Of(info, TypeShape::Unknown); }

const Type &Type::Of(const std::type_info &info, TypeShape shape) { return TypeRegistry::Get().Of(info, shape); }

const Type &Type::Of(std::atomic<const Type *> &known, const std::type_info &info, TypeShape shape) {
    if (const Type *type = known.load(std::memory_order_acquire))
        return *type;
    const Type &type = Of(info, shape);
    known.store(&type, std::memory_order_release);
    return type;
}

// Returns null for a class that the registry hasn't met, and doesn't add it. Throws std::bad_cast
// if `pointer` isn't the type_info of a pointer type.
const Type *Type::FindPointee(const std::type_info &pointer) {
    return TypeRegistry::Get().Find(*dynamic_cast<const abi::__pointer_type_info &>(pointer).__pointee);
}

// A class counts as its own base here. Once one is found, the remaining branches aren't searched.
static bool HasBase(const std::type_info &info, const std::type_info &wanted) {
    bool has = info == wanted;
    ForEachBase(info, [&](const std::type_info &base, ptrdiff_t) { has = has || HasBase(base, wanted); });
    return has;
}

// Takes the bases from the compiler's own data, so that the classes needn't be described first.
std::vector<const Type *> Type::AllDerivedFrom(const Type &base) {
    // Only registered classes are considered, in the order of their full names. `base` itself is
    // included if it is registered.
    std::vector<const Type *> types = TypeRegistry::Get().NamedTypes();
    std::erase_if(types, [&](const Type *type) { return !HasBase(type->Info(), base.Info()); });
    return types;
}

std::string_view Type::Name() const {
    const std::string_view name = fullName;
    // The template arguments are cut off for the search, since they can contain dots:
    // "Foundation.List<Foundation.Clock>" gives "List<Foundation.Clock>". Without a dot, rfind
    // gives npos, and npos + 1 is 0, so the whole name is returned.
    return name.substr(name.substr(0, name.find('<')).rfind('.') + 1);
}

// That a class is abstract doesn't tell whether it is an interface, so the name decides then, as
// it does for an unknown shape.
bool Type::IsInterface() const {
    const TypeShape known = shape.load(std::memory_order_relaxed);
    if (known == TypeShape::Unknown || known == TypeShape::Abstract)
        return IsNamedLikeInterface(Name());
    return known == TypeShape::Interface;
}

bool Type::IsAbstract() const {
    // Relies on the order of TypeShape's values. Described comes last because it may have to run
    // the description first.
    return shape.load(std::memory_order_relaxed) >= TypeShape::Abstract || IsInterface() || Described().isAbstract;
}

// A constructor without parameters counts only if it is the first one.
bool Type::CanCreate() const {
    return !IsAbstract() && !Constructors().empty() && Constructors().front().parameters.empty();
}

const Type *Type::BaseType() const { return Described().base; }

std::vector<const Type *> Type::Interfaces() const { return Described().interfaces; }

// True for the type itself too, as it is the first of its own parts. Indirect bases are found as
// well.
bool Type::DerivesFrom(const Type &other) const {
    return std::ranges::find(Described().parts, &other, &Details::Part::type) != Described().parts.end();
}

// Returns null if the object is null or `to` isn't among the parts. For an object at address 1000
// and a part at offset 24, the result is 1024. If a base occurs twice, the first one in the order
// of the parts is taken.
void *Type::Cast(void *object, const Type &to) const {
    if (this == &to || !object)
        return object;
    for (const Details::Part &part : Described().parts)
        if (part.type == &to)
            return static_cast<char *>(object) + part.offset;
    return nullptr;
}

void *Type::CastToPointee(void *object, const std::type_info &pointer) const {
    // Called only because it makes the class's bases known, which FindPointee needs.
    Described();
    const Type *to = FindPointee(pointer);
    return to ? Cast(object, *to) : nullptr;
}

std::shared_ptr<void> Type::Create() const {
    // Constructors take an ArgumentSource in any case. CanCreate has made sure that the first one
    // has no parameters to resolve.
    struct NoArguments : ArgumentSource {
        std::shared_ptr<void> Resolve(const Type &) override { return nullptr; }
    } noArguments;
    if (!CanCreate())
        throw InvalidOperationError(fullName + " cannot be created by name");
    return Constructors().front().create(noArguments);
}

// Unlike Create, returns the bare object, which the caller has to take over. The pointer is to the
// part of the type `wanted`, which need not be at the object's start.
void *Type::NewFor(const Type &wanted) const {
    if (!DerivesFrom(wanted))
        ThrowCast(wanted);
    if (!CanCreate())
        throw InvalidOperationError(fullName + " cannot be created by name");
    return Cast(Described().plainConstructor.make().object, wanted);
}

void Type::ThrowCast(const Type &wanted) const { throw CastError(fullName + " is not a " + wanted.fullName); }

// The first call runs the class's description and takes the registry's mutex, so don't call this
// with the mutex locked. The reference stays valid, as the registry keeps all details.
const Type::Details &Type::Described() const {
    const Details *known = details.load(std::memory_order_acquire);
    return known ? *known : TypeRegistry::Get().Describe(*this);
}

const std::vector<Constructor> &Type::Constructors() const { return Described().constructors; }
const std::vector<Field> &Type::Fields() const { return Described().fields; }
const std::vector<Property> &Type::Properties() const { return Described().properties; }
const std::vector<Method> &Type::Methods() const { return Described().methods; }
const std::vector<Constant> &Type::Constants() const { return Described().constants; }
const Marks &Type::OwnMarks() const { return Described().marks; }

template <typename M>
const M *Type::FindMember(std::vector<M> Details::*members, std::string_view name) const {
    // The type's own members come first in the parts, so they hide members of the same name in its
    // bases.
    for (const Details::Part &part : Described().parts)
        for (const M &member : part.type->Described().*members)
            if (member.name == name)
                return &member;
    return nullptr;
}
const Field *Type::FindField(std::string_view name) const { return FindMember(&Details::fields, name); }
const Property *Type::FindProperty(std::string_view name) const { return FindMember(&Details::properties, name); }
const Method *Type::FindMethod(std::string_view name) const { return FindMember(&Details::methods, name); }

// Unlike FindMember, goes from the bases down to the type itself. Fields of the same name are all
// passed on, and a base that is reached in two ways is visited twice.
void Type::ForEachField(const std::function<void(const Field &field)> &action) const {
    for (const Type *base : Described().bases)
        base->ForEachField(action);
    for (const Field &field : Fields())
        action(field);
}

const EnumType *EnumType::Find(std::string_view fullName) { return TypeRegistry::Get().FindEnum(fullName); }

const EnumType *EnumType::Find(const std::type_info &info) { return TypeRegistry::Get().FindEnum(info); }

const EnumType &EnumType::Of(const std::type_info &info) {
    if (const EnumType *type = Find(info))
        return *type;
    throw ArgumentError("The enumeration " + ReadableName(info) + " is not described");
}

std::string_view EnumType::Name() const { return std::string_view(fullName).substr(fullName.rfind('.') + 1); }

// A number without a name gives its digits, such as "7". If several names have the same number,
// the first one is returned.
std::string EnumType::NameOf(int32_t number) const {
    const auto item = std::ranges::find(items, number, &Item::number);
    return item == items.end() ? ToText(number) : item->name;
}

// Knows only the names of the items, so the digits that NameOf returns for an unnamed number give
// nothing here.
std::optional<int32_t> EnumType::NumberOf(std::string_view name) const {
    const auto item = std::ranges::find(items, name, &Item::name);
    return item == items.end() ? std::nullopt : std::optional(item->number);
}

}
