#pragma once

#include "Engine/State/UntypedDictionaryHelper.h"
#include "Engine/Utilities/IOwnedModule.h"

#include <array>

namespace Norvex {

// Whoever holds a state tree and can save it: the game's player.
class IStorageService {
public:
    virtual ~IStorageService() = default;
    virtual const Dictionary &StateData() const = 0;
    virtual void ApplyChanges() = 0;
};

// Typed access by path to one part of its owner's state tree: the dictionary under its key, in that of its parent
// module if it has one.
//
//     module.SetRelativeValue(int32_t(5), "outfits", "hat", "uses");
class StorageModule : public IOwnedModule<IStorageService> {
public:
    explicit StorageModule(std::optional<std::string> pathInParent = std::nullopt, StorageModule *parent = nullptr)
        : parent(parent), pathInParent(std::move(pathInParent)) {}

    const std::optional<std::string> &Key() const { return pathInParent; }

    IStorageService *Owner() const override { return owner; }
    void SetOwner(IStorageService *newOwner) override { owner = newOwner; }
    void Attach() override {}
    // The owner stays known.
    void Detach() override;

    // The module's own dictionary; none where it is missing.
    Dictionary GetValue() const;

    // What is missing or of another kind (see ReadExactly) is a MissingKeyError.
    template <typename T, typename... Keys>
    T GetRelativeValue(const Keys &...valuePath) const {
        if (std::optional<T> found = TryGetRelativeValue<T>(valuePath...))
            return *std::move(found);
        throw MissingKeyError("No such value in the module's state");
    }
    template <typename T, typename... Keys>
    std::optional<T> TryGetRelativeValue(const Keys &...valuePath) const {
        static_assert(sizeof...(Keys) > 0);
        const Value *value = Find(std::array<std::string, sizeof...(Keys)>{valuePath...});
        return value ? ReadExactly<T>(*value) : std::nullopt;
    }
    // Makes the dictionaries that are missing on the way and applies the change. Where something else is in the way,
    // nothing happens.
    template <typename... Keys>
    void SetRelativeValue(Value value, const Keys &...valuePath) {
        static_assert(sizeof...(Keys) > 0);
        Set(std::array<std::string, sizeof...(Keys)>{valuePath...}, std::move(value));
    }

    // Removes the module's dictionary, if it has one of its own.
    void ResetStorage();
    void ApplyChanges();

private:
    using Path = std::span<const std::string>;

    Dictionary GetRoot() const;
    const Value *Find(Path valuePath) const;
    void Set(Path valuePath, Value value);

    StorageModule *parent;
    const std::optional<std::string> pathInParent;
    IStorageService *owner = nullptr;
};

}
