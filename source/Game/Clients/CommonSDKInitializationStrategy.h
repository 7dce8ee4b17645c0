#pragma once

#include "Engine/Services/Launch/ICommonSDKInitializationStrategy.h"
#include "Foundation/Target.h"
#include "Foundation/Types.h"

namespace Tarrowby {

// Starts the client libraries: the common one and the device's identifier at once, all others in their order as soon as
// the client of the game services is ready. None of them waits for the backend.
class CommonSDKInitializationStrategy final : public Target, public Norvex::ICommonSDKInitializationStrategy {
public:
    static void Describe(TypeDescription<CommonSDKInitializationStrategy> type);

    void Initialize(const std::map<std::string, std::string> &parameters) override;
};

}
