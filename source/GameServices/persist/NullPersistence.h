#pragma once

#include "Foundation/Types.h"
#include "GameServices/persist/Persistence.h"

namespace gs::persist {

// Keeps nothing, and never calls back.
class NullPersistence : public virtual DeviceOnlyPersistence, public virtual MandatoryPersistence {
public:
    static void Describe(TypeDescription<NullPersistence> type);

    std::shared_ptr<PersistenceHandle> Register(Persistable &source,
                                                const std::optional<std::string> &key = std::nullopt) override;
    void Flush(const std::string &) override {}
    void Flush(Persistable &) override {}
    void Commit() override {}
    bool IsSupported() const override { return false; }
};

}
