#pragma once

#include "Foundation/Format.h"
#include "Foundation/Json.h"

#include <memory>
#include <optional>
#include <span>
#include <vector>

// Places in a data tree. A path is a text such as "levels[3].stars"; a backslash before "." or "[" makes it part of the
// key. A key sequence is a list of paths and indices that are followed one after the other.
namespace Kelvane::CommonSdk {

// A text is a key in a dictionary, a number an index in a list.
using PathSteps = std::vector<Value>;

// These split a path or a key sequence into its steps. They return nullopt if it is invalid.
std::optional<PathSteps> SplitObjPath(std::string_view path);
std::optional<PathSteps> SplitObjKeyPath(std::span<const Value> keys);
// The text of a key sequence for messages. Nothing in it is escaped.
std::string BuildDottedPath(std::span<const Value> keys);

// The short name of a value's type, for messages.
std::string_view TypeNameOf(const Value &value);
// True for numbers, booleans and texts. Null throws an ArgumentMissingError.
bool IsSimpleType(const Value &value);

// Accesses the value at one path below one root. A new locator is made for every access.
class ILocator {
public:
    virtual ~ILocator() = default;

    // Also true for a stored null.
    virtual bool Exists() const = 0;
    // Returns null if there is nothing.
    virtual Value Get() const = 0;
    virtual void Set(Value value) = 0;
    virtual void Del() = 0;
};

// The locator for a plain key in the root itself. Every call looks the key up in the dictionary.
class KeyLocator : public ILocator {
public:
    KeyLocator(Dictionary dict, std::string_view key);

    bool Exists() const override { return dict.Has(key); }
    Value Get() const override;
    void Set(Value value) override { dict.Set(key, std::move(value)); }
    void Del() override { dict.Remove(key); }

private:
    const Dictionary dict;
    const std::string key;
};

// A place further down in the tree. It is looked up once, when the locator is made, so later changes of the tree don't
// affect it.
class PathLocator : public ILocator {
public:
    PathLocator(const Dictionary &root, PathSteps subscripts);

    bool Exists() const override { return value.has_value(); }
    Value Get() const override { return value.value_or(Value()); }
    // Makes missing containers on the way, and replaces values of the wrong kind by containers.
    void Set(Value newValue) override;
    // Removes the value. In a list, everything after it is removed, too.
    void Del() override;

private:
    // How far beyond the end of a list something can be stored. The gap is filled with nulls, so without a limit a path
    // from outside could take all memory.
    static constexpr size_t MaxPadding = 10'000;

    std::optional<Value> Take(const Value &step) const;
    void Store(const Value &step, Value stored);

    const PathSteps subscripts;
    const size_t lastIndex;
    // The deepest existing container along the path, and the index in `subscripts` of the key to look up in it.
    Value tip;
    size_t tipIndex = 0;
    std::optional<Value> value;
};

// The locator for a root that is no dictionary: nothing exists in it, and every access fails.
template <typename DataError>
class NonDictLocator : public ILocator {
public:
    NonDictLocator(const Value &obj, std::string path) : obj(obj), path(std::move(path)) {}

    bool Exists() const override { return false; }
    [[noreturn]] Value Get() const override { Fail("Get"); }
    void Set(Value) override { Fail("Set"); }
    void Del() override { Fail("Del"); }

private:
    [[noreturn]] void Fail(std::string_view access) const {
        throw DataError(Format("Non-Dictionary {0} access: {1}", access, TypeNameOf(obj)), path);
    }

    const Value obj;
    const std::string path;
};

template <typename DataError>
class LocatorFactory {
public:
    static std::unique_ptr<ILocator> Create(const Value &obj, std::span<const Value> keys) {
        if (keys.empty())
            throw DataError("At least one element must be used as key or path");
        if (!IsSimpleType(keys.front()) || keys.front().IsNumber())
            throw DataError("The initial key or path must be a string");
        if (!obj.IsDictionary())
            return std::make_unique<NonDictLocator<DataError>>(obj, BuildDottedPath(keys));
        if (keys.size() == 1 && keys.front().AsText().find_first_of(DotOrOpenBracket) == std::string_view::npos)
            return std::make_unique<KeyLocator>(obj.AsDictionary(), keys.front().AsText());
        std::optional<PathSteps> steps = SplitObjKeyPath(keys);
        if (!steps)
            throw DataError("Invalid path", BuildDottedPath(keys));
        return std::make_unique<PathLocator>(obj.AsDictionary(), *std::move(steps));
    }

private:
    static constexpr std::string_view DotOrOpenBracket = ".[";
};

}
