#pragma once

#include "CommonSdk/Data/DataError.h"
#include "CommonSdk/Data/Delta.h"
#include "CommonSdk/Data/JSON.h"
#include "CommonSdk/Data/Locator.h"
#include "Foundation/Signal.h"

#include <array>
#include <functional>

namespace Kelvane::CommonSdk {

// The operations of Data that never fail with a DataError.
class DataBasics {
public:
    // Makes a dictionary of keys and values, which are given in turn.
    template <typename... Items>
    static Dictionary Obj(const Items &...keysAndValues) {
        return MakeDictionary(std::array<Value, sizeof...(Items)>{ToValue(keysAndValues)...});
    }
    template <typename... Items>
    static List Arr(const Items &...items) {
        return {ToValue(items)...};
    }
    static Dictionary As(const Value &value) { return value.IsDictionary() ? value.AsDictionary() : nullptr; }

    // True for integers, floats and doubles.
    static bool IsNumber(const Value &value) { return value.IsNumber(); }
    // True for numbers, booleans and texts. Null throws an ArgumentMissingError.
    static bool IsSimpleType(const Value &value) { return CommonSdk::IsSimpleType(value); }
    static bool IsString(const Value &value) { return value.IsText(); }
    // False only for a double that is infinite or not a number.
    static bool IsValidNumber(const Value &value);
    // The first exception in the list, or null.
    static std::exception_ptr FindError(const List &list);

    static std::optional<PathSteps> SplitObjPath(std::string_view path) { return CommonSdk::SplitObjPath(path); }

protected:
    template <typename... Keys>
    static constexpr bool IsOneText =
        sizeof...(Keys) == 1 && (std::convertible_to<const Keys &, std::string_view> && ...);

    // An optional becomes its value or null, and an object is boxed.
    template <typename T>
    static Value ToValue(const T &item) {
        if constexpr (std::convertible_to<const T &, Value>)
            return item;
        else if constexpr (requires { item.has_value(); })
            return item ? ToValue(*item) : Value();
        else
            return Value::Box(item);
    }

    // Returns the keys as a sequence. They are given one by one, or as one span.
    template <typename... Keys>
    static auto ToKeys(const Keys &...keys) {
        if constexpr (sizeof...(Keys) == 1 && (std::convertible_to<const Keys &, std::span<const Value>> && ...))
            return std::span<const Value>(keys...);
        else
            return std::array<Value, sizeof...(Keys)>{Value(keys)...};
    }

private:
    static Dictionary MakeDictionary(std::span<const Value> keysAndValues);
};

// Reads and writes data trees by key and by path, and compares them. For paths and key sequences, see Locator.h.
//
//     int coins = Data::Get<int>(state, "wallet.coins");
//     int limit = Data::Opt<int>(config, "limit", 5);
//     Data::SetPath(state, 3, "levels", 12, "stars");
//
// Reads convert between numbers, texts and booleans; a value that does not convert is an error. Under a plain key, a
// null reads as 0, false or the like; at a path, it counts as missing.
//
// The common library and the game-services client have a Data class each. Library says how they differ.
template <typename Library>
class BasicData : public DataBasics {
    using DataError = typename Library::DataError;
    using JSON = BasicJSON<Library>;

public:
    template <typename T>
    static T Get(const Dictionary &dictionary, std::string_view key) {
        if (!dictionary)
            throw DataError(Format("Null obj attempted to access key: {0}", key));
        if (IsPath(key))
            return GetByPath<T>(dictionary, key);
        const Value *value = dictionary.Find(key);
        if (!value)
            throw DataError("Missing property: j=" + JSON::Stringify(dictionary), std::string(key));
        return value->IsNull() ? None<T>() : ProcessValue<T>(dictionary, *value, key);
    }
    template <typename T>
    static T Get(const Value &value, std::string_view key) {
        return value.IsDictionary() ? Get<T>(value.AsDictionary(), key) : GetByPath<T>(value, key);
    }
    template <typename T, typename... Keys>
        requires(!IsOneText<Keys...>)
    static T Get(const Value &value, const Keys &...keys) {
        return GetByPath<T>(value, keys...);
    }

    // Returns the default if the value is missing. A value that does not convert is an error all the same.
    template <typename T>
    static T Opt(const Dictionary &dictionary, std::string_view key, std::type_identity_t<T> defaultValue) {
        if (IsPath(key))
            return GetProperty<T>(dictionary, key).value_or(std::move(defaultValue));
        const Value *value = dictionary ? dictionary.Find(key) : nullptr;
        if (!value)
            return defaultValue;
        return value->IsNull() ? None<T>() : ProcessValue<T>(dictionary, *value, key);
    }
    template <typename T>
    static T Opt(const Value &value, std::string_view path, std::type_identity_t<T> defaultValue) {
        if (value.IsDictionary())
            return Opt<T>(value.AsDictionary(), path, std::move(defaultValue));
        return GetProperty<T>(value, path).value_or(std::move(defaultValue));
    }
    // Like Opt, but follows several keys in turn, each of which may be a path. Exception: if the root is a Dictionary
    // and all keys are texts, only the last may be a path; in the others, a dot is part of the key.
    template <typename T, typename Root, typename... Keys>
    static T OptPath(const Root &root, std::type_identity_t<T> defaultValue, const Keys &...keys) {
        if constexpr (std::same_as<Root, Dictionary> && (std::convertible_to<const Keys &, std::string_view> && ...))
            return OptKeys<T>(root, std::move(defaultValue), keys...);
        else
            return GetProperty<T>(root, keys...).value_or(std::move(defaultValue));
    }

    // Returns the value at the path. If it is missing or null, the default is stored there first. The default may be a
    // function that makes it.
    template <typename T, typename Default>
    static T GetOSD(const Value &value, std::string_view path, Default &&defaultValue) {
        return GetPathOSD<T>(value, std::forward<Default>(defaultValue), path);
    }
    template <typename T, typename Default, typename... Keys>
    static T GetPathOSD(const Value &obj, Default &&defaultValue, const Keys &...keys) {
        std::optional<T> found = GetProperty<T>(obj, keys...);
        if (found)
            return *std::move(found);
        if constexpr (std::is_invocable_r_v<T, Default &>)
            SetPath(obj, T(defaultValue()), keys...);
        else
            SetPath(obj, T(std::forward<Default>(defaultValue)), keys...);
        return GetProperty<T>(obj, keys...).value_or(None<T>());
    }

    // Stores the value without converting it. Does nothing if the dictionary is null.
    template <typename T>
    static void Set(const Dictionary &dictionary, std::string_view key, const T &newValue) {
        if (!dictionary)
            return;
        if (IsPath(key))
            SetPath(dictionary, newValue, key);
        else
            dictionary.Set(key, ToValue(newValue));
    }
    // Always reads the text as a path, even if it has no dot, such as "levels[3]". Missing containers on the way are
    // made.
    template <typename T>
    static void Set(const Value &value, std::string_view path, const T &newValue) {
        SetPath(value, newValue, path);
    }
    template <typename T, typename... Keys>
    static void SetPath(const Value &obj, const T &newValue, const Keys &...keys) {
        Locator(obj, keys...)->Set(ToValue(newValue));
    }
    template <typename T>
    static void SetIfParamNotNull(const Value &value, std::string_view path, const T &newValue) {
        SetPathIfParamNotNull(value, newValue, path);
    }
    template <typename T, typename... Keys>
    static void SetPathIfParamNotNull(const Value &obj, const T &newValue, const Keys &...keys) {
        if (const Value stored = ToValue(newValue); !stored.IsNull())
            SetPath(obj, stored, keys...);
    }
    // Removes the value. In a list, everything after it is removed, too.
    template <typename... Keys>
    static void Del(const Value &obj, const Keys &...keys) {
        Locator(obj, keys...)->Del();
    }

    // Whether there is a value, which may be null. If a type is given, the value must also convert to it.
    template <typename T = void, typename... Keys>
    static bool Has(const Value &obj, const Keys &...keys) {
        const std::unique_ptr<ILocator> locator = Locator(obj, keys...);
        if constexpr (std::is_void_v<T>)
            return locator->Exists();
        else
            return locator->Exists() && (locator->Get().IsNull() || TryConvert<T>(locator->Get()));
    }

    // Copies every entry into the target, replacing older ones. Trap: a key that the target already has is read as a
    // path, so a new value for "x.y" goes to "y" in "x".
    static void AddAll(const Dictionary &target, const Dictionary &source) {
        for (const auto &[key, value] : source) {
            if (target.Has(key))
                SetPath(target, value, key);
            else
                target.Set(key, value);
        }
    }

    // A deep copy of dictionaries and lists; leaves are shared. Objects other than actions and types cannot be copied.
    static Value Clone(const Value &value) {
        CheckClonable(value, 0);
        return value.Clone();
    }
    static Dictionary Clone(const Dictionary &dictionary) { return Clone(Value(dictionary)).AsDictionary(); }
    static List Clone(const List &list) { return Clone(Value(list)).AsList(); }

    template <typename T>
    static T CastValueIfNotNull(const Value &container, const Value &value, std::string_view path) {
        if (value.IsNull())
            throw DataError("Missing property: j=" + JSON::Stringify(container), std::string(path));
        return CastTo<T>(value);
    }

    // The delta from one tree to the other: see Delta.h.
    static List GetDelta(const Dictionary &o1, const Dictionary &o2) {
        return BuildDelta(o1, o2, &Library::LogInvalidNumber);
    }
    // Returns a changed copy of the tree; if `inPlace` is true, it changes the tree itself.
    static Dictionary ApplyDelta(const Dictionary &v, const List &delta, bool inPlace = false) {
        return ApplyDeltaInPlace(inPlace ? v : Clone(v), delta);
    }
    static Dictionary ApplyDeltaInPlace(const Dictionary &v, const List &delta) {
        for (const Value &change : delta ? delta : List())
            ApplyChange(v, change.IsList() ? change.AsList() : nullptr);
        return v;
    }
    // The paths that a delta touches; empty if the list is no delta.
    static std::vector<std::string> GetKeysFromDeltas(const List &list) { return KeysFromDelta(list); }
    // The keys of a dictionary, or the paths that a delta touches.
    static std::vector<std::string> GetKeys(const Value &obj) {
        if (obj.IsNull())
            throw MissingReferenceError("Missing data");
        if (obj.IsList())
            return GetKeysFromDeltas(obj.AsList());
        if (!obj.IsDictionary())
            throw DataError(
                Format("Can not get keys from a data structure which is not a list of deltas or dictionary. "
                       "Data={0} Type={1}",
                       JSON::Stringify(obj), TypeNameOf(obj)));
        std::vector<std::string> keys;
        for (const auto &[key, value] : obj.AsDictionary())
            keys.emplace_back(key);
        return keys;
    }
    // A copy of `into` with the other dictionary merged in. The leaves of `into` win, lists are joined, dictionaries
    // merged.
    static Dictionary MergeData(const Dictionary &value, const Dictionary &into) {
        if (!value || !into)
            throw MissingReferenceError("Missing dictionary");
        const Dictionary merged = Clone(into);
        MergeInto(merged, value, into);
        return merged;
    }

private:
    // The value of type T that a null is read as.
    template <typename T>
    static T None() {
        if constexpr (PlainValue<T> || std::is_enum_v<T> || std::same_as<T, std::string>)
            return T();
        else
            return Convert<T>(Value());
    }

    template <typename T>
    static std::string_view TypeName() {
        if constexpr (PlainValue<T> || std::same_as<T, std::string> || std::same_as<T, List> ||
                      std::same_as<T, Dictionary>)
            return TypeNameOf(T());
        else if constexpr (std::is_enum_v<T>)
            return EnumType::Of<T>().Name();
        else if constexpr (requires { typename T::element_type; })
            return Type::Of<typename T::element_type>().Name();
        else
            return Type::Of<T>().Name();
    }

    template <typename T, typename... Keys>
    static T ProcessValue(const Value &container, const Value &value, const Keys &...keys) {
        try {
            return Convert<T>(value);
        } catch (const Error &) {
            throw DataError(Format("Property type mismatch. Expected={0} Found={1} Data={2}", TypeName<T>(),
                                   TypeNameOf(value), JSON::Stringify(container)),
                            BuildDottedPath(ToKeys(keys...)));
        }
    }

    static bool IsPath(std::string_view key) { return key.find('.') != std::string_view::npos; }

    template <typename... Keys>
    static std::unique_ptr<ILocator> Locator(const Value &obj, const Keys &...keys) {
        return LocatorFactory<DataError>::Create(obj, ToKeys(keys...));
    }

    template <typename T, typename... Keys>
    static std::optional<T> GetProperty(const Value &obj, const Keys &...keys) {
        const Value value = Locator(obj, keys...)->Get();
        return value.IsNull() ? std::nullopt : std::optional(ProcessValue<T>(obj, value, keys...));
    }
    template <typename T, typename... Keys>
    static T GetByPath(const Value &obj, const Keys &...keys) {
        if (std::optional<T> found = GetProperty<T>(obj, keys...))
            return *std::move(found);
        throw DataError("Missing property: j=" + JSON::Stringify(obj), BuildDottedPath(ToKeys(keys...)));
    }

    template <typename T, typename... Keys>
    static T OptKeys(const Dictionary &dictionary, T defaultValue, std::string_view key, const Keys &...further) {
        if constexpr (sizeof...(Keys) == 0) {
            return Opt<T>(dictionary, key, std::move(defaultValue));
        } else {
            const Value *value = dictionary.Find(key);
            const Dictionary next = value ? As(*value) : nullptr;
            if (!value || (!next && sizeof...(Keys) > 1))
                return defaultValue;
            return OptKeys<T>(next, std::move(defaultValue), further...);
        }
    }

    static void CheckClonable(const Value &value, int depth) {
        if (depth > Json::MaxDepth)
            throw DataError("Nested too deep");
        if (value.IsDictionary()) {
            for (const auto &[key, item] : value.AsDictionary())
                CheckClonable(item, depth, [&] { return std::string(key); });
        } else if (value.IsList()) {
            size_t index = 0;
            for (const Value &item : value.AsList().Items())
                CheckClonable(item, depth, [&] { return "[" + ToText(index) + "]"; }), ++index;
        } else if (value.IsObject() && !value.Unbox<Action>() && !value.Unbox<const Type *>()) {
            throw DataError(
                Format("Can't clone object with invalid data type '{0}'", Type::Of(value.BoxedType()).FullName()));
        }
    }
    template <typename F>
    static void CheckClonable(const Value &item, int depth, F place) {
        if (item.Kind() < ValueKind::List)
            return;
        try {
            CheckClonable(item, depth + 1);
        } catch (const Error &) {
            throw DataError(std::current_exception(), place());
        }
    }

    static void ApplyChange(const Dictionary &target, const List &change) {
        constexpr std::string_view append = "<<";
        std::string_view path = change[0].AsText();
        if (path.ends_with(append)) {
            path.remove_suffix(append.size());
            const std::unique_ptr<ILocator> locator = Locator(target, path);
            const Value current = locator->Get();
            const List list = current.IsList() ? current.AsList() : List();
            list.Add(change[1]);
            locator->Set(list);
        } else if (change.Count() == 1) {
            Del(target, path);
        } else {
            SetPath(target, change[1], path);
        }
    }
};

// The parts of Data that are specific to the common library.
struct DataLibrary {
    using DataError = CommonSdk::DataError;
    static void LogInvalidNumber(const std::string &message);
    static void LogUnsupportedType(const std::string &message);
};
using Data = BasicData<DataLibrary>;
using JSON = BasicJSON<DataLibrary>;

// The result of an operation that runs in the background.
struct AsyncOpResponse {
    const bool ok;
    const bool isCached;
    const int32_t age;
    const Dictionary result;
};

}
