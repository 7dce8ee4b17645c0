/*
 * Asks the provider found through the config service whether a key is active; an empty key, no
 * service or no provider means false.
 */
#include "Engine/UI/Motion/NewPetAnimationConfig.h"

#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/Services.h"

namespace Norvex {

bool NewPetAnimationConfig::IsActive(std::string_view key) {
    if (key.empty() || !Services::Config())
        return false;
    const auto *provider = Services::Config()->Get<INewPetAnimationConfigProvider>();
    return provider && provider->IsNewPetAnimationActive(key);
}

}
