#pragma once

#include "Engine/Services/IUpdateReceiver.h"
#include "Engine/State/StateHandler.h"
#include "GameServices/persist/Persistence.h"

namespace Norvex {

// A state handler with a dictionary of its own, which stays on this device: an entry of the client's persistence under
// the full name of its class. All writes of one frame go there together, after the frame's updates.
class PersistableStateHandler : public StateHandler, public gs::persist::Persistable, public ILateUpdateReceiver {
public:
    ~PersistableStateHandler() override;
    static void Describe(TypeDescription<PersistableStateHandler> type);

    // Takes back what is stored. The parent's state does not matter.
    void Setup(const Dictionary &parentState) override;
    // Does nothing, but with a warning.
    void Reinitialize(const Dictionary &parentState) override;
    void SetValue(std::string_view valueKey, Value value) override;

    uint32_t PersistableVersion() const override { return 1; }
    void Recover(const std::string &key, uint32_t storedVersion, const Dictionary &data) override;
    Dictionary Persist(const std::string &key) override { return state; }
    void OnLateUpdate() override;

protected:
    // After changes that were made in the dictionary itself.
    void Save();
    void SaveAndNotifyListeners() {
        Save();
        NotifyListeners();
    }

private:
    std::shared_ptr<gs::persist::PersistenceHandle> handle;
};

}
