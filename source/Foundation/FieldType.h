#pragma once

#include "Foundation/Types.h"

#include <unordered_map>
#include <vector>

namespace Foundation {

class Object;
class CopyContext;
class ReadContext;
class WriteContext;
struct Place;

namespace Detail {
// How one type tells of others. They are asked for when they are needed, so that what the compiler writes down is plain
// data, and no code makes it at run time.
using AnyFieldType = const FieldType &(*)();
using AnyType = const Type &(*)();
}

// An object together with the class that it was created as. Its members are reached by name, those of the bases too.
class Instance {
public:
    Instance() = default;
    Instance(void *object, const Type &type) : object(object), type(&type) {}
    template <typename T>
    static Instance Of(T &object) {
        if constexpr (std::is_polymorphic_v<T>)
            return {dynamic_cast<void *>(&object), Type::OfObject(object)};
        else
            return {&object, Type::Of<T>()};
    }

    explicit operator bool() const { return object != nullptr; }
    void *Address() const { return object; }
    const Type &Class() const { return *type; }

    // The place of a field; none where the class has no such field.
    Place Find(std::string_view field) const;
    Place At(const Field &field) const;

    // A field's or else a property's value. Without such a member Get answers null, and Set false.
    Value Get(std::string_view member) const;
    // Converts to the declared type; what does not convert throws.
    bool Set(std::string_view member, const Value &value) const;
    // A class without the method throws a MissingKeyError.
    Value Call(std::string_view method, std::span<const Value> arguments = {}) const;

private:
    void *object = nullptr;
    const Type *type = nullptr;
};

// One declared type of fields, elements, parameters and results. Each reads, writes and copies the pieces of memory
// that hold its type, so that the code for this exists once and not in every class.
class FieldType {
public:
    template <typename T>
    static const FieldType &Of();

    const std::type_info &Info() const { return info; }

    // Numbers, texts and the like as themselves; Values, lists and dictionaries shared; an engine object as a boxed
    // Ref<Object>; a vector or map as a new list or dictionary. A record that has one owner must not outlive it.
    virtual Value Get(const void *place) const = 0;
    // Converts by the general rules; a value that does not convert throws.
    virtual void Set(void *place, const Value &value) const = 0;

    // From and to the tree of a file. What cannot be read is reported, keeps what it was and gives false.
    virtual bool Read(void *place, const Value &value, ReadContext &context) const;
    virtual Value Write(const void *place, WriteContext &context) const;
    virtual void Copy(void *to, const void *from, CopyContext &context) const = 0;

    // The object that the place holds or refers to.
    virtual Instance ObjectIn(void *place) const { return {}; }

    // Lists and maps; others have no count and no elements.
    virtual std::optional<size_t> Count(const void *place) const { return std::nullopt; }
    virtual Place ElementAt(void *place, size_t index) const;
    virtual Place ElementUnder(void *place, const Value &key) const;

protected:
    explicit constexpr FieldType(const std::type_info &info) : info(info) {}
    ~FieldType() = default;

private:
    const std::type_info &info;
};

// A piece of memory and its declared type: a field, or an element of a list or map.
struct Place {
    void *address = nullptr;
    const FieldType *type = nullptr;

    explicit operator bool() const { return address != nullptr; }
    Value Get() const { return type->Get(address); }
    void Set(const Value &value) const { type->Set(address, value); }
    Instance Object() const { return type->ObjectIn(address); }
};

// Follows the reading of a tree: knows the place that is being read, answers for references and hears of faults.
class ReadContext {
public:
    virtual ~ReadContext() = default;

    // The object that the reference names. Where there is none, it is reported and reads as none.
    virtual Object *FindReference(const Value &reference, const Type &wanted) = 0;
    // Something is wrong at the current path; reading goes on behind it.
    virtual void Report(const std::string &problem) = 0;
    // One entry of an object's tree; the field is none where the class has no such one.
    virtual void ReadField(Instance object, const Field *field, const Value &value);

    // Keys and list indices from the root of the tree.
    const std::vector<Value> &Path() const { return path; }
    // "rewards[2].amount"
    std::string PathText() const;

    // One step down, for as long as this lives.
    class Step {
    public:
        Step(ReadContext &context, Value keyOrIndex) : context(context) {
            context.path.push_back(std::move(keyOrIndex));
        }
        ~Step() { context.path.pop_back(); }
        Step(const Step &) = delete;
        Step &operator=(const Step &) = delete;

    private:
        ReadContext &context;
    };

private:
    std::vector<Value> path;
};

// Answers how a file names the objects that fields refer to, and what else differs between kinds of files.
class WriteContext {
public:
    virtual ~WriteContext() = default;
    virtual Value ReferenceTo(const Object &object) = 0;
    virtual bool Includes(const Field &field, const Value &value) const { return true; }
    // Members of enumerations by name, not by number.
    virtual bool NamesEnums() const { return true; }
};

// Knows what belongs to the tree that is being copied. References to these objects go to their copies, all others stay.
// Owned records and values are copied; one that has several holders is copied once.
class CopyContext {
public:
    // Make the copies of all objects of the tree known before the first field is copied.
    void Add(const Object &original, Object &copy);
    Object *CopyOf(Object *original) const;

    // The copy of a record, made at the first call.
    std::shared_ptr<void> CopyShared(Instance original);

private:
    struct Copied {
        const Object *original = nullptr;
        Object *copy = nullptr;
    };

    // Where it stands among the copies, or would stand.
    size_t PlaceOf(const Object *original) const;

    // By their hashes, at least half of it free: trees have thousands of objects, and are copied all the time.
    std::vector<Copied> copies;
    size_t copyCount = 0;
    std::unordered_map<const void *, std::shared_ptr<void>> records;
};

// All fields of an object, those of its bases included. Fields that the dictionary does not have keep what they were;
// an entry that is no field is reported.
void ReadFields(Instance object, const Dictionary &fields, ReadContext &context);
Dictionary WriteFields(Instance object, WriteContext &context);
// The same behind an entry that names the class.
Dictionary WriteWithClass(Instance object, WriteContext &context);
namespace Detail {
// All described classes with this name of their own, whatever stands before it.
std::vector<const Type *> TypesNamed(std::string_view name);
// All that can be found by name.
std::vector<const Type *> NamedTypes();
}

// The class that a file names, of those that derive from the declared one and can be created. Its own name will do
// ("Sprite"), unless several of them have it; programs write the full one. None, after a report, where there is none.
const Type *FindClass(std::string_view name, const Type &declared, ReadContext &context);
// The same for the entry that tells the class of an object; without one, the declared class.
const Type *ReadClass(const Dictionary &fields, const Type &declared, ReadContext &context);
// Both are of one class.
void CopyFields(Instance to, Instance from, CopyContext &context);

// An independent copy of a record with everything it owns.
template <typename T>
std::shared_ptr<T> DeepCopy(const T &object) {
    CopyContext context;
    const Instance original = Instance::Of(const_cast<T &>(object));
    return original.Class().CastShared<T>(context.CopyShared(original));
}

}

using namespace Foundation;
