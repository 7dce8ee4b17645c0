#pragma once

#include "Engine/Services/Launch/ICommonSDKInitializationStrategy.h"
#include "Foundation/Types.h"

namespace Tarrowby {

// Starts the common client library with the game's settings, before the client of the game services.
class CommonSDKInitializationStrategy final : public Norvex::ICommonSDKInitializationStrategy {
public:
    static void Describe(TypeDescription<CommonSDKInitializationStrategy> type);

    void Initialize(const std::map<std::string, std::string> &parameters) override;
};

}
