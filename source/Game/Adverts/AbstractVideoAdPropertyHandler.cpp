/*
 * Stores what a placement's handler works with each time its placement is chosen, and holds the
 * process-wide map of forced placements, which all handlers share.
 */
#include "Game/Adverts/AbstractVideoAdPropertyHandler.h"

#include "Foundation/Describe.h"
#include "Foundation/ProcessState.h"

namespace Tarrowby {

static constinit ProcessWide<std::map<std::string, bool, std::less<>>> forcedPlacements;

std::map<std::string, bool, std::less<>> &AbstractVideoAdPropertyHandler::ForceAdPlacement() {
    return forcedPlacements.Get();
}

void AbstractVideoAdPropertyHandler::Initialize(const VideoAdsConfigV2::Properties &propertiesConfig,
                                                const VideoAdsConfigV2::GlobalLimit *globalLimitConfig) {
    // The handler keeps its own copy. ParseData reads from it, so the copy has to come first.
    properties = VideoAdsConfigV2::Properties(propertiesConfig);
    ParseData(properties->Data);
    globalLimit = globalLimitConfig ? std::optional(*globalLimitConfig) : std::nullopt;
    // Comes last, so that an override of Reset finds the new properties and limit in place.
    Reset();
}

void AbstractVideoAdPropertyHandler::Describe(TypeDescription<AbstractVideoAdPropertyHandler> type) {
    // Only these two fields are described; the properties and the limit arrive through Initialize.
    type.Base<DataAsset>()
        .Abstract()
        .Field<&AbstractVideoAdPropertyHandler::placement>("Placement")
        .Field<&AbstractVideoAdPropertyHandler::videoType>("VideoType");
}
DESCRIBED_TYPE(AbstractVideoAdPropertyHandler, "Tarrowby.AbstractVideoAdPropertyHandler")

}
