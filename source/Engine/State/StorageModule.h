#pragma once

#include "Engine/State/UntypedDictionaryHelper.h"
#include "Engine/Utilities/IOwnedModule.h"

#include <array>

namespace Norvex {

// An object that has a state tree and can save it, such as the game's player.
class IStorageService {
public:
    virtual ~IStorageService() = default;
    virtual const Dictionary &StateData() const = 0;
    virtual void ApplyChanges() = 0;
};

// Typed access by path to one part of the owner's state tree: the dictionary under the module's key. If the module has
// a parent, this dictionary is inside the parent's.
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
    // Removes this module from its owner, but keeps the pointer to the owner.
    void Detach() override;

    // Returns the module's own dictionary; null if it doesn't exist.
    Dictionary GetValue() const;

    // Throws a MissingKeyError if the value is missing or has another type (see ReadExactly).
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
    // Creates missing dictionaries along the path and saves the change. Does nothing if the path leads through another
    // kind of value.
    template <typename... Keys>
    void SetRelativeValue(Value value, const Keys &...valuePath) {
        static_assert(sizeof...(Keys) > 0);
        Set(std::array<std::string, sizeof...(Keys)>{valuePath...}, std::move(value));
    }

    // Removes the module's dictionary. Does nothing for a module without a key.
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
