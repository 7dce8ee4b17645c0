#pragma once

#include "Engine/UI/Binding/ToggleOnStateChange.h"

namespace Norvex {

struct ConnectionChanged;

// Runs calls that designers have set, when the device goes online or offline.
class ConnectionUpdater final : public ToggleOnStateChange {
public:
    static void Describe(TypeDescription<ConnectionUpdater> type);

private:
    void Initialize() override;
    void OnConnectionChanged(const ConnectionChanged &event);
};

}
