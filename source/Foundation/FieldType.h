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
// Functions by which descriptions refer to types. They are called only when the type is needed: so a description is
// constant data, and no code has to build it at run time.
using AnyFieldType = const FieldType &(*)();
using AnyType = const Type &(*)();
}

// An object together with the class that it was created as. Its members, including those of its bases, are reached by
// name.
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

    // The place of a field; empty if the class has no such field.
    Place Find(std::string_view field) const;
    Place At(const Field &field) const;

    // The value of the field or property with this name. If the class has neither, Get returns null, and Set false.
    Value Get(std::string_view member) const;
    // Converts the value to the member's declared type, and throws if it doesn't convert.
    bool Set(std::string_view member, const Value &value) const;
    // Throws a MissingKeyError if the class has no such method.
    Value Call(std::string_view method, std::span<const Value> arguments = {}) const;

private:
    void *object = nullptr;
    const Type *type = nullptr;
};

// Reads, writes and copies values of one C++ type, whether they are fields, elements, parameters or results. All
// described classes share this code.
class FieldType {
public:
    template <typename T>
    static const FieldType &Of();

    const std::type_info &Info() const { return info; }

    // The content of the place as a Value. Values, lists and dictionaries are shared; an engine object becomes a boxed
    // Ref<Object>; a vector or map becomes a new list or dictionary. The Value of a record in a std::unique_ptr must
    // not outlive the record.
    virtual Value Get(const void *place) const = 0;
    // Stores the value, converted if necessary. Throws if it doesn't convert.
    virtual void Set(void *place, const Value &value) const = 0;

    // Read and Write convert from and to the tree of a file. What can't be read is reported and keeps its old value;
    // Read then returns false.
    virtual bool Read(void *place, const Value &value, ReadContext &context) const;
    virtual Value Write(const void *place, WriteContext &context) const;
    virtual void Copy(void *to, const void *from, CopyContext &context) const = 0;

    // The object that the place holds or refers to.
    virtual Instance ObjectIn(void *place) const { return {}; }

    // Only lists and maps have a count and elements.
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

// Used while a tree is read: knows the path that is being read, finds the objects that references name, and receives
// the faults.
class ReadContext {
public:
    virtual ~ReadContext() = default;

    // The object that the reference names. If there is none, this is reported, and null returned.
    virtual Object *FindReference(const Value &reference, const Type &wanted) = 0;
    // Reports a fault at the current path. Reading continues after it.
    virtual void Report(const std::string &problem) = 0;
    // Reads one entry of an object's tree. The field is null if the class has no such field.
    virtual void ReadField(Instance object, const Field *field, const Value &value);

    // Keys and list indices from the root of the tree.
    const std::vector<Value> &Path() const { return path; }
    // Returns text of the form "rewards[2].amount".
    std::string PathText() const;

    // Adds a key or index to the path for as long as this object lives.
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

// Decides how a file names the objects that fields refer to, and what else differs between kinds of files.
class WriteContext {
public:
    virtual ~WriteContext() = default;
    virtual Value ReferenceTo(const Object &object) = 0;
    virtual bool Includes(const Field &field, const Value &value) const { return true; }
    // Whether members of enumerations are written by name, not by number.
    virtual bool NamesEnums() const { return true; }
};

// Knows the objects of the tree that is being copied. References to them lead to their copies; all other references
// stay. Owned records and values are copied; a record with several holders is copied once.
class CopyContext {
public:
    // Call this for all objects of the tree before the first field is copied.
    void Add(const Object &original, Object &copy);
    Object *CopyOf(Object *original) const;

    // The copy of a record, made at the first call.
    std::shared_ptr<void> CopyShared(Instance original);

private:
    struct Copied {
        const Object *original = nullptr;
        Object *copy = nullptr;
    };

    // The index of the object in `copies`, or the free one where it would be added.
    size_t PlaceOf(const Object *original) const;

    // A hash table, at least half of it free: trees have thousands of objects, and are copied all the time.
    std::vector<Copied> copies;
    size_t copyCount = 0;
    std::unordered_map<const void *, std::shared_ptr<void>> records;
};

// These read and write all fields of an object, those of its bases included. Fields that the dictionary lacks keep
// their values; an entry that is no field is reported.
void ReadFields(Instance object, const Dictionary &fields, ReadContext &context);
Dictionary WriteFields(Instance object, WriteContext &context);
// Like WriteFields, but begins with an entry that names the class, including its namespace.
Dictionary WriteWithClass(Instance object, WriteContext &context);
namespace Detail {
// All described classes with this name, whatever their namespace.
std::vector<const Type *> TypesNamed(std::string_view name);
// All classes that can be found by name.
std::vector<const Type *> NamedTypes();
}

// Finds the class of this name that derives from `declared` and can be created. The namespace may be left out
// ("Sprite") if only one such class has the name. If no class fits, or several do, this is reported, and null returned.
const Type *FindClass(std::string_view name, const Type &declared, ReadContext &context);
// Returns the class that the object's entry "class" or "type" names (see FindClass). Without such an entry, returns the
// declared class; if that is abstract, this is reported, and null returned.
const Type *ReadClass(const Dictionary &fields, const Type &declared, ReadContext &context);
// Copies all fields. Both objects must be of the same class.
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
