#pragma once

#include "GameServices/persist/Persistence.h"

namespace gs::persist {

// Ties a persistable to its entry, {"v": VERSION, "d": DATA}. What saving or recovering throws is logged.
class Handle : public PersistenceHandle {
public:
    // Once the persistence has ended, the handle saves nothing any more.
    Handle(InternalPersistence &persistence, std::string key, Persistable &source)
        : persistence(&persistence), key(std::move(key)), source(source) {}

    bool Ok() const override { return ok; }
    const std::string &Key() const override { return key; }
    // Persist and Unregister throw an APIError once the handle has been unregistered.
    void Persist(const Callback &callback = {}) override;
    void Unregister() override;

    // Hands the entry's data to the persistable. An entry that is missing, damaged or of another version is written
    // anew at once.
    void Recover(const Value &entry);

    // The format is "K" for the key alone, or "F" for all details.
    std::string ToString(std::string_view format = "F") const;

private:
    void CheckValid(std::string_view operation) const;
    void SaveEntry(const Callback &callback);

    const Ref<InternalPersistence> persistence;
    const std::string key;
    Persistable &source;
    bool isRegistered = true;
    bool ok = true;
};

}
