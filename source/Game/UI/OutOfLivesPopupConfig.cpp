/*
 * Reads the popup's two derived values on request: the store context comes from the stored
 * context, and the button order from the live configuration.
 */
#include "Game/UI/OutOfLivesPopupConfig.h"

#include "Game/Configuration/WendalSmallFeatureConfig.h"
#include "Game/Store/IStoreContext.h"

#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

// Also null when no context has been set, so callers must check the result.
IStoreContext *OutOfLivesPopupConfig::StoreContext() const { return dynamic_cast<IStoreContext *>(context.get()); }

std::vector<std::string> OutOfLivesPopupConfig::oolButtonsOrder() const {
    const auto features = Norvex::Services::Config()->Get<WendalSmallFeatureConfig>();
    // Without the feature configuration the list is empty.
    return features ? features->oolButtonsOrder : std::vector<std::string>();
}

void OutOfLivesPopupConfig::Describe(TypeDescription<OutOfLivesPopupConfig> type) { type.Base<Norvex::PopupConfig>(); }
DESCRIBED_TYPE(OutOfLivesPopupConfig, "Tarrowby.OutOfLivesPopupConfig")

}
