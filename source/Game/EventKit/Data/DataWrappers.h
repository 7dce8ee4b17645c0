#pragma once

#include "Foundation/Conversion.h"
#include "Foundation/FieldType.h"

#include <string_view>

// Live events have settings and a state with keys of their own. Models read and write single keys by these wrappers.
// Making one for each read is fine: it copies nothing.
namespace Tarrowby {

// Reads single values by their keys. An empty key is never found.
class IDataProvider {
public:
    virtual ~IDataProvider() = default;

    // True also for a key that holds null.
    virtual bool HasData(std::string_view key) const = 0;
    // Whether the key has a value that converts to a T.
    template <typename T>
    bool HasData(std::string_view key) const {
        return Read<T>(key, Purpose::Check).has_value();
    }
    // Returns the key's value. Returns defaultValue if it is missing or null and, after an error in the log, if it
    // doesn't convert to T. A list or dictionary is the one within the data: don't change it.
    template <typename T>
    T GetData(std::string_view key, std::type_identity_t<T> defaultValue = None<T>()) const {
        std::optional<T> found = Read<T>(key, Purpose::Get);
        return found ? std::move(*found) : std::move(defaultValue);
    }

protected:
    enum class Purpose { Check, Get };

    // Null for a missing key.
    virtual const Value *Find(std::string_view key) const = 0;
    // Called within a catch block.
    virtual void LogUnreadable(Purpose purpose, std::string_view key, std::string_view typeName) const = 0;
    // Whether a stored null is an error for a T that cannot be null.
    virtual bool MindsNull() const { return false; }

    template <typename T>
    static std::string TypeName() {
        return Type::Of<T>().FullName();
    }

private:
    template <typename T>
    static constexpr bool isNode = std::same_as<T, Dictionary> || std::same_as<T, List>;

    template <typename T>
    static T None() {
        if constexpr (isNode<T>)
            return T(nullptr);
        else
            return T{};
    }

    template <typename T>
    std::optional<T> Read(std::string_view key, Purpose purpose) const {
        const Value *const value = key.empty() ? nullptr : Find(key);
        if (!value || (value->IsNull() && (!MindsNull() || !PlainValue<T>)))
            return std::nullopt;
        try {
            return Convert<T>(*value);
        } catch (const Error &) {
            LogUnreadable(purpose, key, TypeName<T>());
            return std::nullopt;
        }
    }
};

class IDataWrapper : public IDataProvider {
public:
    // Does nothing for an empty key.
    template <typename T>
    void SetData(std::string_view key, const T &value) {
        if (!key.empty())
            Store(key, TypeName<T>(), [&]() -> Value {
                if constexpr (std::is_enum_v<T>)
                    return FieldType::Of<T>().Get(&value);
                else
                    return value;
            });
    }

protected:
    virtual void Store(std::string_view key, const std::string &typeName, const std::function<Value()> &makeValue) = 0;
};

// The base of ObjectDataWrapper and JObjectDataWrapper. The tree that it is given never changes: the first change makes
// a copy.
class DataTreeWrapper : public IDataWrapper {
public:
    using IDataWrapper::HasData;
    bool HasData(std::string_view key) const override { return !key.empty() && Find(key); }

    // Returns the values for the live-event client, which copies them. Subclasses with fields of their own add those.
    virtual Dictionary ToData() const { return additionalData; }
    // For subclasses with described fields: keeps the values that belong to none of these, so that GetData finds them,
    // too.
    void ReadRest(const Dictionary &data);

protected:
    DataTreeWrapper() = default;
    explicit DataTreeWrapper(const Dictionary &data) : additionalData(data), isShared(true) {}
    DataTreeWrapper(const DataTreeWrapper &other);
    DataTreeWrapper &operator=(const DataTreeWrapper &other);

    const Value *Find(std::string_view key) const override {
        return additionalData ? additionalData.Find(key) : nullptr;
    }
    bool HasTree() const { return bool(additionalData); }
    // Creates the tree if there is none yet.
    void Put(std::string_view key, Value value);

private:
    Dictionary additionalData{nullptr};
    // Whether others may hold the same tree, so that the next change has to copy it.
    mutable bool isShared = false;
};

// A wrapper that creates a tree at the first change if it has none. A stored null counts as a missing value.
class ObjectDataWrapper : public DataTreeWrapper {
public:
    ObjectDataWrapper() = default;
    explicit ObjectDataWrapper(const Dictionary &data) : DataTreeWrapper(data) {}

protected:
    void LogUnreadable(Purpose purpose, std::string_view key, std::string_view typeName) const override;
    void Store(std::string_view key, const std::string &typeName, const std::function<Value()> &makeValue) override;
};

// A wrapper that ignores changes if it has no tree. A stored null is an error if a number or the like is read.
class JObjectDataWrapper : public DataTreeWrapper {
public:
    JObjectDataWrapper() = default;
    explicit JObjectDataWrapper(const Dictionary &data) : DataTreeWrapper(data) {}

protected:
    void LogUnreadable(Purpose purpose, std::string_view key, std::string_view typeName) const override;
    void Store(std::string_view key, const std::string &typeName, const std::function<Value()> &makeValue) override;
    bool MindsNull() const override { return true; }
};

}
