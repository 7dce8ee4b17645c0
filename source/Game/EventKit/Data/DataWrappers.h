#pragma once

#include "Foundation/Conversion.h"
#include "Foundation/FieldType.h"

#include <string_view>

// The settings and the state of live events: trees whose keys their designers choose. Models read and write single keys
// by these wrappers. Reading copies nothing, so making a wrapper for each read is fine.
namespace Tarrowby {

// A key is one property's name. An empty one is never there.
class IDataProvider {
public:
    virtual ~IDataProvider() = default;

    // Also where it holds null.
    virtual bool HasData(std::string_view key) const = 0;
    // And whether it converts to a T.
    template <typename T>
    bool HasData(std::string_view key) const {
        return Read<T>(key, Purpose::Check).has_value();
    }
    // The default stands for what is missing or null, and after an error in the log for what does not convert. A list
    // or dictionary is the one within the data: don't change it.
    template <typename T>
    T GetData(std::string_view key, std::type_identity_t<T> defaultValue = None<T>()) const {
        std::optional<T> found = Read<T>(key, Purpose::Get);
        return found ? std::move(*found) : std::move(defaultValue);
    }

protected:
    enum class Purpose { Check, Get };

    // Or none.
    virtual const Value *Find(std::string_view key) const = 0;
    // Called within a handler.
    virtual void LogUnreadable(Purpose purpose, std::string_view key, std::string_view typeName) const = 0;
    // A stored null is an error for a T that cannot be none.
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
    // With an empty key it does nothing.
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

// What both wrappers stand on. The tree it is given stays as it is: the first change makes a copy.
class DataTreeWrapper : public IDataWrapper {
public:
    using IDataWrapper::HasData;
    bool HasData(std::string_view key) const override { return !key.empty() && Find(key); }

    // For the live-event client, which makes a copy. A derived class with fields of its own adds them.
    virtual Dictionary ToData() const { return additionalData; }
    // For a derived class that describes fields: what none of them has, is found by its key.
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
    // Makes the tree where there is none.
    void Put(std::string_view key, Value value);

private:
    Dictionary additionalData{nullptr};
    // Others may hold the tree too.
    mutable bool isShared = false;
};

// It begins empty, and converts by the general rules.
class ObjectDataWrapper : public DataTreeWrapper {
public:
    ObjectDataWrapper() = default;
    explicit ObjectDataWrapper(const Dictionary &data) : DataTreeWrapper(data) {}

protected:
    void LogUnreadable(Purpose purpose, std::string_view key, std::string_view typeName) const override;
    void Store(std::string_view key, const std::string &typeName, const std::function<Value()> &makeValue) override;
};

// Without a tree it stays empty, whatever is set.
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
