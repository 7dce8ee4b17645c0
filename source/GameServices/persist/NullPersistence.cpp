#include "GameServices/persist/NullPersistence.h"

#include "Foundation/Describe.h"

namespace gs::persist {

namespace {

class NullHandle final : public PersistenceHandle {
public:
    explicit NullHandle(std::string key) : key(std::move(key)) {}

    bool Ok() const override { return true; }
    const std::string &Key() const override { return key; }
    void Persist(const Callback &) override {}
    void Unregister() override {}

private:
    const std::string key;
};

}

std::shared_ptr<PersistenceHandle> NullPersistence::Register(Persistable &source,
                                                             const std::optional<std::string> &key) {
    return std::make_shared<NullHandle>(key.value_or(Type::OfObject(source).FullName()));
}

void NullPersistence::Describe(TypeDescription<NullPersistence>) {}
DESCRIBED_TYPE(NullPersistence, "gs.persist.NullPersistence")

}
