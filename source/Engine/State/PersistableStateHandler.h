#pragma once

#include "Engine/Services/IUpdateReceiver.h"
#include "Engine/State/StateHandler.h"
#include "GameServices/persist/Persistence.h"

namespace Norvex {

// A state handler whose dictionary is stored on this device only, under the full name of its class in the client's
// persistence. All changes of one frame are stored together, after its updates.
class PersistableStateHandler : public StateHandler, public gs::persist::Persistable, public ILateUpdateReceiver {
public:
    ~PersistableStateHandler() override;
    static void Describe(TypeDescription<PersistableStateHandler> type);

    // Reads the stored data. The parent's state is ignored.
    void Setup(const Dictionary &parentState) override;
    // Does nothing but log a warning.
    void Reinitialize(const Dictionary &parentState) override;
    void SetValue(std::string_view valueKey, Value value) override;

    uint32_t PersistableVersion() const override { return 1; }
    void Recover(const std::string &key, uint32_t storedVersion, const Dictionary &data) override;
    Dictionary Persist(const std::string &key) override { return state; }
    void OnLateUpdate() override;

protected:
    // Must be called after changes that were made directly in the dictionary.
    void Save();
    void SaveAndNotifyListeners() {
        Save();
        NotifyListeners();
    }

private:
    std::shared_ptr<gs::persist::PersistenceHandle> handle;
};

}
