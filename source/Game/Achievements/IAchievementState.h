#pragma once

#include "Engine/State/UntypedDictionaryHelper.h"
#include "Foundation/Signal.h"

#include <memory>

namespace Tarrowby {

class IAchievementModel;

// The record of one achievement model in the player's state. It stays valid when that state is replaced.
class IAchievementStateData {
public:
    virtual ~IAchievementStateData() = default;

    virtual std::string Name() const = 0;
    virtual std::string Id() const = 0;

    // A missing key is stored with the default.
    template <typename T>
    T GetStateData(std::string_view key, const std::type_identity_t<T> &defaultValue) const {
        return Norvex::UntypedDictionaryHelper::Get<T>(StateData(), key, defaultValue, true);
    }
    void SetStateData(std::string_view key, Value value) const { StateData().Set(key, std::move(value)); }

protected:
    virtual const Dictionary &StateData() const = 0;
};

// The records of all achievement models. Nothing here calls User::ApplyChanges.
class IAchievementState {
public:
    using Item = std::shared_ptr<IAchievementStateData>;

    virtual ~IAchievementState() = default;

    // Raised before and after the items are read anew from a state that the backend has changed.
    virtual Signal<IAchievementState> &OnBeginLoad() = 0;
    virtual Signal<IAchievementState> &OnFinishLoad() = 0;

    virtual const std::vector<Item> &Items() const = 0;
    // Adds an item for the model, with the data that is already stored for it. Returns null if the model is null.
    virtual Item CreateNew(const IAchievementModel *model) = 0;
    // The first with this id, or null.
    virtual Item Get(std::string_view id) const = 0;
    virtual void Remove(const IAchievementModel &model) = 0;
    // Removes what is stored under the id, but leaves the item in Items(). False if nothing was stored.
    virtual bool RemoveId(std::string_view id) = 0;

protected:
    static void Raise(const Signal<IAchievementState> &signal) { signal.Raise(); }
};

}
