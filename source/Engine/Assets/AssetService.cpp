#include "Engine/Assets/AssetService.h"

#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"

namespace Norvex {

bool AssetService::IsMissing(const std::string &key, std::string_view name) {
    if (!key.empty())
        return false;
    if (ILogProvider *log = Services::GetLogger<AssetService>().Error())
        log->Log(std::string(name) + " is null or empty.");
    return true;
}

Routine AssetService::CallAfter(std::shared_ptr<AssetLoad> load, Action action) {
    co_await load;
    action();
}

void AssetService::Describe(TypeDescription<AssetService> type) {}
DESCRIBED_TYPE(AssetService, "Norvex.AssetService")

}
