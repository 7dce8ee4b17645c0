#pragma once

#include "Engine/UI/Binding/ToggleOnStateChange.h"

namespace Norvex {

struct ConnectionChanged;

// Is on while the device is online.
class ConnectionUpdater final : public ToggleOnStateChange {
public:
    static void Describe(TypeDescription<ConnectionUpdater> type);

private:
    void Initialize() override;
    void OnConnectionChanged(const ConnectionChanged &event);
};

}
